/*
 * Creates a white label: an account for its owner on the main site and a settings row for the new
 * domain. wl_create has the form read and checked first, then writes both rows inside add_account,
 * so that a refusal at the last step leaves neither. Prices and plan names are copied from the
 * main site's row, and what belongs to the new site is laid over them. The sign-in details go out
 * once both rows stand.
 */
import { state_name } from '../../../contract/indian-states.ts';
import { STARTING_PRICE_COLUMNS } from '../../../contract/sites.ts';
import { add_account, another_has, send_sign_in_details } from '../../accounts/new-account.ts';
import { read_person } from '../../accounts/registration/form.ts';
import { pin_location } from '../../accounts/registration/places.ts';
import { insertion } from '../../database/insertion.ts';
import { exists, insert } from '../../database/sql.ts';
import { confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { bad_input, out } from '../../frame/answer.ts';
import { param, require_params } from '../../frame/input.ts';
import { domain_of, master } from '../../frame/site.ts';
import { amount, read_columns } from '../settings/site-columns.ts';
import { require_free, typed_domain } from './domain.ts';

/**
 * Each key is at once a field of the form, a required parameter and a column of the owner's row;
 * the words beside it open the message when the rate is not a proper amount.
 */
const RATES = {
  p_nsdl: 'The NSDL e-KYC PAN rate',
  p_coupon: 'The P-coupon rate',
  e_coupon: 'The E-coupon rate',
};

const REQUIRED =
  'shop_name owner_name mobile_no email_id pan_no uid_no address state pin_code weburl plan_name';

/**
 * What a new site takes from the main one; without prices it would take nobody in. Not the referral bonus: the owner
 * gets every activation fee, so a bonus would be free money for each account that he makes up.
 */
const COPIED = [
  ...`socket retailer distributor supperdistributor apiuser nsdl_rt nsdl_ad nsdl_md insurance_charge pancard_charge
    psanew_vle_id_charge payout_charge r_plan_name d_plan_name sd_plan_name`.split(/\s+/),
  ...STARTING_PRICE_COLUMNS,
];

/**
 * Only reads and checks, so it can refuse at any point without leaving something behind. What it
 * returns are columns of the owner's row.
 */
async function read_owner() {
  const [person, plan_name] = [read_person(), param('plan_name')];
  if (!state_name(person.state)) throw bad_input('Choose a state.');
  if (!(await exists('plans WHERE name = ?', [plan_name]))) throw bad_input('There is no such plan.');
  const rates = Object.entries(RATES).map(
    ([column, words]) => [column, amount(param(column), words)] as const,
  );
  const place = await pin_location(person.pin_code, { ...person, district_name: '', taluka_name: '' });
  // Later parts win: the place found by the pin code replaces what the form said, and usertype
  // stands last so that nothing before it can make the owner something else.
  return { ...person, ...place, ...Object.fromEntries(rates), plan_name, usertype: 'wluser' };
}

/** Makes a site and its owner, who is a member of the main site and none of his own. */
export async function wl_create() {
  const admin = await confirmed();
  // Fields that were left empty are reported as MISSING_PARAM before the finer checks below, which
  // would answer BAD_INPUT.
  require_params(...REQUIRED.split(' '), ...Object.keys(RATES));
  const weburl = typed_domain(param('weburl'));
  const owner = await read_owner();
  const standing = { status: 'approved', is_otp: '1', createby: admin.username };
  // Mind the two names: web_url is the main site's domain and goes into the owner's row, while
  // weburl is the domain of the site he is getting.
  const web_url = domain_of((await master()).weburl ?? '');
  const account = await add_account(
    { ...owner, ...standing, web_url },
    another_has,
    async ({ id, username }) => {
      // Has to be asked in here, while no other account or site can be added. Asked earlier, two
      // requests for one domain could both find it free. When it throws, the owner's new account
      // is undone as well.
      await require_free(weburl);
      const own = { weburl, users: id, status: 'active', webname: owner.shop_name, refer_rate: 0 };
      const contact = { webemail: owner.email_id, webmob1: owner.mobile_no };
      // Row 1 is the main site. Its columns are spread first, so the new site's own domain, owner,
      // name, status and contact replace whatever was copied.
      await insert(...insertion('settings', { ...(await read_columns(1, COPIED)), ...own, ...contact }));
      await admin_log(admin, 'wl_create', weburl, { owner: username, plan: owner.plan_name });
    },
  );
  send_sign_in_details(owner, account);
  const { username, password, pin } = account;
  return out(true, 'White label created.', { weburl, username, password, pin });
}
