// What may follow the first answer to a recharge: its shop complains, or the office sends it through another provider.

import { fetch_one } from '../../service/database/sql.ts';
import type { Order } from '../../service/routing/orders.ts';
import type { Reply } from '../../simulators/world.ts';
import { make_old } from '../fire/clocks.ts';
import type { Action } from '../fire/desks.ts';
import type { Scene } from '../fire/scene.ts';
import { at_once, insist } from '../fire/tries.ts';
import type { Turn } from './road.ts';

/** Those that can find out later that they did not deliver. */
const DOUBTERS = ['one', 'two', 'tezexchange'];

export async function follow_up(order_id: string, scene: Scene, turn: Turn): Promise<void> {
  await make_old(order_id);
  scene.told.set(order_id, 'pending');
  const order = await fetch_one<Order & { api_name: string }>(
    'SELECT r.*, a.api_name FROM recharges r JOIN apis a ON a.api_id = r.api_id WHERE order_id = ?',
    [order_id],
  );
  if (order?.status === 'success') await complain(order, scene, turn);
  if (order?.status === 'pending') await send_again(order, scene, turn);
}

/** Two desks decide for and against the shop, while its provider may say that it is right. */
async function complain(
  { id, order_id, api_name }: Order & { api_name: string },
  { ask, control, decide }: Scene,
  { shop, one_in }: Turn,
) {
  await at_once(2, () => ask(shop, 'recharge', 'dispute', { id }));
  const provider = api_name.toLowerCase().split(' ').at(-1)!;
  const take_back = () =>
    insist(async () => {
      const { status } = (await control('/callback', {
        provider,
        order: order_id,
        status: 'failed',
      })) as Reply;
      return { http: status };
    });
  const dispute = (decision: string): Action => ['recharge_dispute', { id, decision }];
  await Promise.all([
    DOUBTERS.includes(provider) && one_in(2) && take_back(),
    one_in(4) ||
      decide(order_id, [
        { to: 'failed', action: dispute('accept') },
        { to: 'success', action: dispute('reject'), provisional: true },
      ]),
  ]);
}

/** At its own risk the office sends also what the old provider may still deliver. */
async function send_again(
  { id, order_id, api_id }: Order,
  { office, at_two_desks, decided_twice, rulings }: Scene,
  { one_in }: Turn,
) {
  const { apis } = await office('recharge_resend_options', { id });
  if (apis.length === 0) return;
  const risk = one_in(2) ? '1' : '';
  if (risk) rulings.set(order_id, ['pending', 'success', 'failed']);
  const through = (api: { api_id: number }): Action => [
    'recharge_resend',
    { id, api_id: api.api_id, seen_api: api_id, risk },
  ];
  const { obeyed } = await at_two_desks([through(apis[0]), through(apis.at(-1))]);
  if (obeyed.length > 1) decided_twice.push(order_id);
}
