import { useAuth } from '../../frame/session.tsx';
import { ALWAYS } from '../../kit/dates.ts';

/** Staff see and check; what moves money is the administrator's. */
export const useDecides = () => useAuth().user?.usertype === 'mainadmin';

/** Whoever looks for something looks through all days. */
export const allDays = (looking: unknown) => (looking ? { from: ALWAYS, to: '' } : undefined);

export const reasonField = (most: number) =>
  ({
    name: 'note',
    label: 'Reason (saved in the log)',
    most,
    placeholder: 'e.g. provider confirmed it on call',
  }) as const;
