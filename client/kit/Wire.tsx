function indented(text: string): string {
  try {
    return JSON.stringify(JSON.parse(text), null, 2);
  } catch {
    return text;
  }
}

/** What was sent to a provider or came back, indented where it is JSON. */
export const Wire = ({ label, text }: { label?: string; text: string }) => (
  <div className="min-w-0">
    {label && <p className="mb-1 font-medium text-sm text-soft">{label}</p>}
    <pre className="wrap-anywhere whitespace-pre-wrap rounded-small bg-sunk p-3 text-xs">
      {indented(text) || '(empty)'}
    </pre>
  </div>
);
