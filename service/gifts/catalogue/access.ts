import { fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { per_request } from '../../frame/request.ts';

/** In the place of a brand's id: gift cards as a whole. */
export const ALL_BRANDS = '*';

/** The users of each list that has any. */
export const hbl_access_map = (): Promise<Map<string, Set<number>>> =>
  per_request('hubble_access', async () => {
    const rows = await fetch_all<{ brand_id: string; user_id: number }>(
      'SELECT brand_id, user_id FROM hubble_access',
    );
    const lists = Map.groupBy(rows, ({ brand_id }) => brand_id);
    return new Map([...lists].map(([scope, users]) => [scope, new Set(users.map(({ user_id }) => user_id))]));
  });

/** Tells of a brand's id whether the user may see and buy it. */
export async function hbl_allowed(user: Pick<Account, 'id'>): Promise<(brand_id: string) => boolean> {
  const lists = await hbl_access_map();
  const admits = (scope: string) => lists.get(scope)?.has(user.id) ?? true;
  return (brand_id) => admits(ALL_BRANDS) && admits(brand_id);
}
