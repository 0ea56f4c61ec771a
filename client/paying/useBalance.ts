import { useEffect } from 'react';
import { callApi } from '../frame/api.ts';
import { tokenStore } from '../frame/token.ts';
import { moneyNews } from '../inbox/notifications.ts';
import { useLoad } from '../kit/useLoad.ts';

export const askBalance = async () =>
  tokenStore.get()
    ? callApi<{ balance: string; locked_balance: string } | null>('wallet', 'balance', { _quiet: true })
    : null;

/** What the wallet can pay: as last known, and asked again by everything that shows it anew. */
export function useBalance() {
  const { data, reload } = useLoad(askBalance, [], 'wallet.balance');
  useEffect(() => moneyNews.watch(reload), [reload]);
  return { balance: data?.balance, held: data?.locked_balance, reload };
}
