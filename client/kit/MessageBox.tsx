/*
 * Draws the coloured boxes that tell a person how something went or what to mind. The boxes that
 * take a msg show nothing while it is empty, so a form can place them without a condition. Errors
 * have the role alert, which a screen reader announces at once, while success has status, which
 * waits for a pause.
 */
import { CircleAlert, CircleCheck, TriangleAlert } from 'lucide-react';
import type { ReactNode } from 'react';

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

/** What the person should know before he goes on. */
export function WarningBox({ children }: { children: ReactNode }) {
  // Has no live role, so it is read in its place on the page. The children land in a paragraph and
  // must be inline content.
  return (
    <p className="flex gap-2.5 rounded-field bg-wait-tint px-3.5 py-3 text-left font-normal text-dense text-wait">
      <TriangleAlert aria-hidden className="size-5 shrink-0" />
      <span className="min-w-0">{children}</span>
    </p>
  );
}

/** Why something could not be done with a row, below its buttons. */
export const RowError = ({ msg }: { msg: string }) =>
  msg && (
    <small role="alert" className="order-last basis-full text-bad text-sm">
      {msg}
    </small>
  );
