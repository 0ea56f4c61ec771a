/*
 * Shows a strip that asks the member to activate the account, and on a tap sends a window event
 * without any data. Whatever opens the explanation has to listen for that exact event name.
 */
import { ArrowRight, BadgeCheck } from 'lucide-react';
import { useAuth } from '../../frame/session.tsx';

/** For a member who has not paid the activation fee yet; a tap opens what explains it. */
export function ActivationBanner() {
  const { user } = useAuth();
  // Only an explicit false shows the strip, so it stays away while the user or the field is
  // unknown.
  if (user?.activated !== false) return null;
  return (
    <button
      type="button"
      onClick={() => window.dispatchEvent(new Event('kavro:activate'))}
      className="flex w-full items-center gap-3 rounded-card bg-brand-tint p-4 text-left text-brand"
    >
      <BadgeCheck aria-hidden className="hidden size-6 shrink-0 wide:block" />
      <span className="min-w-0 flex-1">
        <b className="block font-semibold text-ink">Your account is not activated yet</b>
        <span className="block text-sm text-soft">
          Look around freely. Activate once when you want to pay for a service.
        </span>
      </span>
      <span className="flex shrink-0 items-center gap-1 font-semibold text-dense">
        Activate
        <ArrowRight aria-hidden className="size-4" />
      </span>
    </button>
  );
}
