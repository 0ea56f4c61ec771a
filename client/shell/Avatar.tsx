import type { SessionUser } from '../../contract/account.ts';
import { cx } from '../kit/cx.ts';

/** The person's photo, or the first letter of his name; `className` gives its size. */
export const Avatar = ({ user, className }: { user: SessionUser; className: string }) =>
  user.photo_url ? (
    <img src={user.photo_url} alt="" className={cx('shrink-0 rounded-full object-cover', className)} />
  ) : (
    <span
      aria-hidden
      className={cx(
        'grid shrink-0 place-items-center rounded-full bg-brand font-semibold text-lg text-on-brand',
        className,
      )}
    >
      {(user.owner_name || 'U').charAt(0).toUpperCase()}
    </span>
  );
