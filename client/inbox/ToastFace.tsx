import { groupedMoney } from '../kit/format.ts';
import { NotificationIcon, type Shown } from './NotificationIcon.tsx';
import { notificationLook } from './notificationLook.ts';

/** What a toast says: also the office sees it, before it sends. */
export const ToastFace = ({ message, age = 'now' }: { message: Shown; age?: string }) => (
  <>
    <NotificationIcon n={message} />
    <span className="wrap-anywhere min-w-0">
      <span className="block text-soft text-xs">
        {notificationLook(message).tag} · {age}
      </span>
      <b className="block font-semibold">{message.title}</b>
      <span className="line-clamp-3 text-dense text-soft">{groupedMoney(message.body)}</span>
    </span>
  </>
);
