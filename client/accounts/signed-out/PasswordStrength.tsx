/**
 * Rates a password while it is typed, with four bars and a word; it only informs and stops nobody.
 * Score 1 to 4 reads entry score - 1 of both lists, so they must stay equally long and in step.
 */
const WORDS = ['Weak', 'Fair', 'Good', 'Strong'];
const COLOURS = ['bg-bad', 'bg-wait', 'bg-brand', 'bg-ok'];

/** 0 for nothing typed, else 1 to 4. */
function passwordScore(value: string): number {
  if (!value) return 0;
  // "Secret12" earns length, mixed case and digit: 3, "Good".
  const points = [
    value.length >= 8,
    /[a-z]/.test(value) && /[A-Z]/.test(value),
    /\d/.test(value),
    /[^A-Za-z0-9]/.test(value) || value.length >= 12,
  ];
  // "abc" earns nothing but still gets 1, since 0 hides the meter.
  return Math.max(1, points.filter(Boolean).length);
}

export function PasswordStrength({ value }: { value: string }) {
  const score = passwordScore(value);
  if (score === 0) return null;
  return (
    <div className="-mt-2">
      <div aria-hidden className="grid grid-cols-4 gap-1.5">
        {WORDS.map((word, at) => (
          <span key={word} className={`h-1 rounded-full ${at < score ? COLOURS[score - 1] : 'bg-line'}`} />
        ))}
      </div>
      <p role="status" className="mt-1 text-soft text-sm">
        {WORDS[score - 1]} password
      </p>
    </div>
  );
}
