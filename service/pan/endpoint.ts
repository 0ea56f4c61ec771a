/*
 * Answers the app's PAN actions: applications, searches by Aadhaar number and the e-PAN portal.
 * Each action takes the member from the session, reads its input and wraps what the `nsdl`, `find`
 * or `religare.ts` functions return. Selling actions read their switch first and ask for the PIN
 * only after the cheaper refusals, so that nothing is debited before all of them have passed.
 * Histories and `nsdl_track` read no switch.
 */
import { money, rupees } from '../../contract/money.ts';
import { APPLICATION_MODES, type NsdlRate } from '../../contract/pan.ts';
import { ApiException, found, listed, out } from '../frame/answer.ts';
import { endpoint } from '../frame/endpoint.ts';
import { param, param_int, raw_param } from '../frame/input.ts';
import { throttle } from '../frame/limits.ts';
import { verify_pin } from '../frame/pin.ts';
import { auth_user } from '../frame/session.ts';
import { home_site, return_url } from '../frame/site.ts';
import { require_service } from '../frame/switches.ts';
import { asked_person, search_answer, search_history } from './find/counter.ts';
import { find_pan, find_price } from './find/search.ts';
import { nsdl_activate } from './nsdl/activation.ts';
import { may_sell_nsdl, nsdl_apply, require_nsdl_seller } from './nsdl/apply.ts';
import { application_answer, application_history, asked_application } from './nsdl/counter.ts';
import { nsdl_resume, nsdl_return, nsdl_track } from './nsdl/follow.ts';
import { require_inspay } from './nsdl/inspay.ts';
import { require_rechpay } from './rechpay.ts';
import { religare_login, religare_track } from './religare.ts';

/** The application that a member asks about. Whoever counted through the numbers would read everybody's PAN. */
async function acknowledgement(): Promise<string> {
  const { id } = await auth_user({ kyc: false });
  const ack_no = param('ack_no');
  if (!ack_no) throw new ApiException('Enter acknowledgement number.', 'MISSING_PARAM');
  // Counted per account and shared by both tracking actions: 40 calls of one and 20 of the other
  // use up the hour. An empty number is refused above and costs no attempt.
  await throttle(`pantrack:${id}`, 60, 3600);
  return ack_no;
}

export const pan = endpoint({
  async nsdl_rate() {
    require_service('nsdl');
    const user = await auth_user();
    return found({
      active: may_sell_nsdl(user),
      price: money(user.p_nsdl),
      activation_fee: money((await home_site(user)).nsdl_rt),
      activated: user.nsdl_active === 'YES',
      application_modes: APPLICATION_MODES,
    } satisfies NsdlRate);
  },

  async nsdl_activate() {
    require_service('nsdl');
    const user = await auth_user();
    await require_inspay();
    await verify_pin(user, raw_param('t_pin'));
    // This is the imported function, for a method of an object literal puts no name in scope. It
    // takes the fee and throws DUPLICATE when the service is open already.
    await nsdl_activate(user);
    return out(true, 'Service Successfully Activated!', { active: true });
  },

  async nsdl_apply() {
    require_service('nsdl');
    const user = await auth_user();
    const application = asked_application();
    require_nsdl_seller(user);
    await verify_pin(user, raw_param('t_pin'));
    // Stands after the PIN, so a mistyped PIN uses up none of the ten applications an hour.
    await throttle(`nsdlapply:${user.id}`, 10, 3600);
    // Made once for both uses: the sale stores it with the row, and the answer gets the same
    // value.
    const redirect_page = return_url('nsdl');
    return application_answer(await nsdl_apply(user, { ...application, redirect_page }), redirect_page);
  },

  async nsdl_return() {
    const application = await nsdl_return(await auth_user({ kyc: false }), param('txid'), param('opid'));
    return found({ ...application, callback_status: param('status') });
  },

  nsdl_history: async () => listed(await application_history(await auth_user({ kyc: false }))),

  async nsdl_resume() {
    require_service('nsdl');
    return out(true, 'OK', { redirect: await nsdl_resume(await auth_user(), param_int('id')) });
  },

  nsdl_track: async () => found(await nsdl_track(await acknowledgement())),

  async religare_login() {
    require_service('epan');
    const user = await auth_user();
    await throttle(`epanlogin:${user.id}`, 60, 3600);
    return out(true, 'OK', await religare_login(user.username));
  },

  async religare_track() {
    require_service('epan');
    return found(await religare_track(await acknowledgement()));
  },

  // A plan without a `panfind` price shows as zero here, and `find_pan` refuses to sell at it.
  find_rate: async () => found({ price: rupees(await find_price(await auth_user({ kyc: false }))) }),

  async find_pan() {
    require_service('findpan');
    const user = await auth_user();
    const person = asked_person();
    // Read once and handed on, so the price that was checked is the price that is debited.
    const price = await find_price(user);
    if (price <= 0) throw new ApiException('System Error! Invalid Find PAN rate.', 'NO_RATE');
    await require_rechpay();
    await verify_pin(user, raw_param('t_pin'));
    return search_answer(await find_pan(user, person, price));
  },

  find_pan_history: async () => listed(await search_history(await auth_user({ kyc: false }))),
});
