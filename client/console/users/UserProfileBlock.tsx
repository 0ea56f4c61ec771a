/*
 * Lays out an account as titled groups of label and value. `profileGroups` picks and words the
 * lines; here they are merely drawn, with "-" in a fainter colour.
 */
import type { ListedAccount, Profile } from './accounts.ts';
import { profileGroups } from './profileLines.ts';

/** The whole account in words; what has not been answered yet reads "-". */
export function UserProfileBlock({ account, profile }: { account: ListedAccount; profile: Profile | null }) {
  // In the merged values the later spread wins: `extra` over the account, and the profile's own
  // fields, such as `downline`, over both. While the profile is null, those spreads add nothing
  // and the second argument is false, so unanswered lines stay in place.
  return (
    <div className="grid grid-cols-1 gap-4">
      {profileGroups({ ...account, ...profile?.extra, ...profile }, profile !== null).map(
        ([title, lines]) => (
          <section key={title} aria-label={title}>
            <h3 className="border-line border-b pb-1.5 font-semibold text-dense">{title}</h3>
            <dl className="mt-1 text-dense">
              {lines.map(([label, value]) => (
                <div key={label} className="flex items-baseline justify-between gap-4 py-1">
                  <dt className="shrink-0 text-soft">{label}</dt>
                  <dd
                    className={`wrap-anywhere min-w-0 whitespace-pre-line text-right tabular-nums ${value === '-' ? 'text-faint' : 'font-medium'}`}
                  >
                    {value}
                  </dd>
                </div>
              ))}
            </dl>
          </section>
        ),
      )}
    </div>
  );
}
