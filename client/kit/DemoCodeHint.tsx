import { clientSettings } from '../frame/settings.ts';

/** A demo sends neither texts nor mails, and whoever tries it would wait for one. */
export function DemoCodeHint() {
  const { simulators } = clientSettings();
  if (!simulators) return null;
  return (
    <p className="rounded-field bg-brand-tint px-3.5 py-2.5 text-dense">
      This demo sends no real messages.{' '}
      <a href={simulators} target="_blank" rel="noreferrer" className="font-semibold text-brand underline">
        Read your code here
      </a>
      .
    </p>
  );
}
