/*
 * Answers the shop's requests from members. Each action signs the member in first; those that show
 * or use the shop then pass cl_gate, which throws for a shut shop or a member it is not open for
 * and otherwise hands back the rules that the rest of the action works with. The menu and the
 * member's own records do without the gate. The work itself is done in the modules called from
 * here, and a thrown error ends the action at that point.
 */
import { found } from '../frame/answer.ts';
import { is_day } from '../frame/clock.ts';
import { endpoint } from '../frame/endpoint.ts';
import { param, param_int, raw_param, report_days } from '../frame/input.ts';
import { throttle } from '../frame/limits.ts';
import { auth_user } from '../frame/session.ts';
import { shown_deals } from './deals.ts';
import { earnings, latest_sales, sales_between } from './history.ts';
import { cl_gate, cl_settings, is_open_for } from './rules.ts';
import { links_of, share_store } from './sharing/links.ts';
import { find_stores, shop_home, shop_services } from './shelves.ts';
import { cl_campaign } from './stores.ts';
import { check_day_limit, cl_link, cl_target } from './visits.ts';

/** Nothing is bought from the wallet here, so neither the identity check nor the activation fee is asked for. */
const signed_in = () => auth_user({ kyc: false });

export const shop = endpoint(
  {
    /** Every page asks this for its menu, so a shut gate is an answer and no refusal. */
    async services() {
      // The rules are read directly, not through cl_gate, which would throw instead of letting the
      // menu be empty.
      const [member, rules] = [await signed_in(), cl_settings()];
      return found(
        is_open_for(member, rules) ? await shop_services(rules) : { on: false, services: [], featured: [] },
      );
    },

    home: async () => found(await shop_home(cl_gate(await signed_in()))),

    deals: async () => found(await shown_deals(cl_gate(await signed_in()))),

    async shops() {
      const rules = cl_gate(await signed_in());
      // Keeps the page from 1 to 100,000, so a missing or odd number gives the first page.
      const page = Math.min(100_000, Math.max(1, param_int('page')));
      const wanted = { q: param('q'), category: param('category'), svc: param('svc'), page };
      const { stores, ...extra } = await find_stores(wanted, rules);
      return found(stores, { ...extra, note: rules.note });
    },

    // Order matters here: sign-in, gate, throttle and day limit all come before the store is read
    // and a link is made, so a refused visit costs no call to the network.
    async go() {
      const member = await signed_in();
      const { day_clicks } = cl_gate(member);
      // Counted per member over 600 seconds. With day_clicks at 2 the limit is 2, with 200 it is
      // 30.
      await throttle(`shop:go:${member.id}`, Math.min(30, day_clicks), 600);
      await check_day_limit(member.id, day_clicks);
      const store = await cl_campaign(param_int('id'));
      // cl_target is an argument and so runs first: a pasted page that does not belong to the
      // store is refused before cl_link begins.
      const url = await cl_link(member.id, store, cl_target(store, raw_param('url').trim()));
      return found({ url, name: store.name });
    },

    // There is no gate in this line; share_store gets the whole member, and a shut shop is still
    // refused.
    share: async () => found(await share_store(await signed_in(), param_int('id'), param('deal'))),

    // A member sees his sales and links also after the shop has closed.
    async history() {
      const { id } = await signed_in();
      // Both ends must be valid days; with only one the member gets his latest sales instead. The
      // earnings next to them cover all time in either case.
      const ranged = is_day(param('from_date')) && is_day(param('to_date'));
      return found(await (ranged ? sales_between(id, report_days()) : latest_sales(id)), await earnings(id));
    },

    async shares() {
      const { links, totals } = await links_of((await signed_in()).id);
      return found(links, { totals });
    },
  },
  { message: 'Unknown action.', http: 404 },
);
