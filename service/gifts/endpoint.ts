/*
 * Answers the gift card calls of a signed-in user. Each action gets the user first, then reads
 * what parameters it needs and passes them to the shelf or order functions, whose result goes back
 * through found or out. Browsing, quoting and buying get the user from buyer, which also requires
 * the giftcards service; history and order do without that check.
 */
import { found, out } from '../frame/answer.ts';
import { endpoint } from '../frame/endpoint.ts';
import { param, param_rows, raw_param, report_days, report_page } from '../frame/input.ts';
import { throttle } from '../frame/limits.ts';
import { verify_pin } from '../frame/pin.ts';
import { auth_user } from '../frame/session.ts';
import { require_service } from '../frame/switches.ts';
import { go_buy, go_quote } from './orders/buy.ts';
import { gift_order_named } from './orders/order.ts';
import { go_refresh } from './orders/outcome.ts';
import { go_history, view_with_cards } from './orders/view.ts';
import { go_catalog, go_detail, go_featured, go_slides } from './shelf.ts';

async function buyer({ kyc = false } = {}) {
  const user = await auth_user({ kyc });
  require_service('giftcards');
  return user;
}

/**
 * A row arrives as key and value pairs and becomes a plain object, in the same way for a quote and
 * for the purchase that follows it.
 */
const asked_lines = () => param_rows('lines').map((line) => Object.fromEntries(line));

/** What was bought stays readable while the service is off. */
export const gift = endpoint({
  async brands() {
    const [brands, category] = [await go_catalog(await buyer()), param('cat')];
    return found(category ? brands.filter(({ cats }) => cats.includes(category)) : brands);
  },

  slides: async () => found(await go_slides(await buyer())),
  featured: async () => found(await go_featured(await buyer())),
  brand: async () => found(await go_detail(await buyer(), param('id'))),

  async quote() {
    const user = await buyer();
    await throttle(`gcq:${user.id}`, 60, 300);
    return found(await go_quote(user, param('brand_id'), asked_lines()));
  },

  async buy() {
    const user = await buyer({ kyc: true });
    // A PIN check that throws ends the call before the throttle and the order are reached.
    await verify_pin(user, raw_param('t_pin'));
    await throttle(`gcbuy:${user.id}`, 10, 600);
    const order = await go_buy(user, param('brand_id'), asked_lines(), param('req_id'));
    const words = {
      success: 'Gift card ready.',
      pending: 'Your order is being prepared.',
      failed: order.note,
    };
    // A pending order also answers true; only a failed one answers false, with its own note as the
    // message.
    return out(order.status !== 'failed', words[order.status], order);
  },

  async history() {
    const user = await auth_user({ kyc: false });
    return found(await go_history(user, report_days(), report_page(100, 300)));
  },

  async order() {
    const user = await auth_user({ kyc: false });
    await throttle(`gco:${user.id}`, 60, 300);
    // Refreshing may change the stored order, so it is read again afterwards for the view.
    await go_refresh(await gift_order_named(param('order_id'), user));
    return found(await view_with_cards(await gift_order_named(param('order_id'), user)));
  },
});
