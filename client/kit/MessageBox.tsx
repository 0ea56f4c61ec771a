import { CircleAlert, CircleCheck } from 'lucide-react';

export function ErrorBox({ msg }: { msg?: string | null }) {
  if (!msg) return null;
  return (
    <p
      role="alert"
      className="flex animate-rise gap-2.5 rounded-field bg-bad-tint px-3.5 py-3 font-medium text-bad text-dense"
    >
      <CircleAlert aria-hidden className="size-5 shrink-0" />
      <span className="min-w-0">{msg}</span>
    </p>
  );
}

export function SuccessBox({ msg }: { msg?: string | null }) {
  if (!msg) return null;
  return (
    <p
      role="status"
      className="flex animate-rise gap-2.5 rounded-field bg-ok-tint px-3.5 py-3 font-medium text-dense text-ok"
    >
      <CircleCheck aria-hidden className="size-5 shrink-0" />
      <span className="min-w-0">{msg}</span>
    </p>
  );
}
