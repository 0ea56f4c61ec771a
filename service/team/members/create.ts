import type { CreateOptions } from '../../../contract/team.ts';
import { join_site_of_parent } from '../../accounts/home-site.ts';
import { creatable_types } from '../../accounts/levels.ts';
import { add_account, refuse_known, send_sign_in_details } from '../../accounts/new-account.ts';
import {
  default_rates,
  first_mistake,
  is_level,
  LEVELS,
  type Level,
  REQUIRED,
  require_filled,
  typed_person,
} from '../../accounts/registration/form.ts';
import { pin_location } from '../../accounts/registration/places.ts';
import { type Account, account_by_id } from '../../frame/account.ts';
import { ApiException, bad_input } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';
import { home_site, site } from '../../frame/site.ts';
import { cut } from '../../frame/text.ts';
import { own_rates, team_rates } from './rates.ts';

/** An API partner gets his plan from the office. */
const plan_label = (usertype: string): string => (is_level(usertype) ? LEVELS[usertype].plan_name : '');

/** From the plan that earns least. Any other is the office's own making. */
const PLANS = ['', ...Object.values(LEVELS).map(({ plan_name }) => plan_name.toLowerCase())];

/**
 * A promotion leaves the plan as it was, and each margin is counted from the plan just below. With a better plan
 * under his, or none of his own, the step between the two would be paid twice.
 */
function refuse_better_plan(leader: Account, usertype: string): void {
  const rank = (plan: string) => PLANS.indexOf(plan.trim().toLowerCase());
  const own_rank = rank(leader.plan_name);
  if (is_level(leader.usertype) && own_rank >= 0 && own_rank < rank(plan_label(usertype)))
    throw new ApiException(
      'Your plan does not allow this user type yet. Ask the administrator for the plan of your level.',
      'FORBIDDEN',
    );
}

/** Its prices are those at which a new one begins: his leader's, wherever he opens the form. */
const first_site = (leader: Account) => (is_level(leader.usertype) ? home_site(leader) : site());

export async function create_options(leader: Account): Promise<CreateOptions> {
  const here = await first_site(leader);
  const levels = Object.keys(LEVELS) as Level[];
  return {
    usertypes: creatable_types(leader),
    my_rates: own_rates(leader),
    defaults: Object.fromEntries(levels.map((level) => [level, default_rates(here, level)])),
  };
}

async function read_member(leader: Account) {
  const usertype = param('usertype').toLowerCase();
  if (!creatable_types(leader).includes(usertype))
    throw new ApiException('You cannot create this user type.', 'FORBIDDEN');
  refuse_better_plan(leader, usertype);
  const person = { ...typed_person(), gender: cut(param('gender'), 20), dob: cut(param('dob'), 20) };
  require_filled(person, [...REQUIRED, 'gender', 'dob']);
  if (first_mistake(person)) throw bad_input('Please check mobile, email, PAN, Aadhaar and PIN code.');
  // An API partner has no level, and begins as a distributor does.
  const standard = default_rates(await first_site(leader), is_level(usertype) ? usertype : 'distributor');
  return { ...person, usertype, ...standard, ...(await team_rates(leader, { strict: true })) };
}

const taken = () => new ApiException('Username OR Mobile Number Already Exist!', 'DUPLICATE');

/** Opens an account below the leader. It owes no activation fee, and learns by text message how to sign in. */
export async function create_member(leader: Account) {
  const form = await read_member(leader);
  await refuse_known(form, taken);
  // Without a district he could never become a PSA or bank agent.
  const place = await pin_location(form.pin_code, {
    state: form.state,
    district_name: param('district_name'),
    taluka_name: param('taluka_name'),
  });
  const standing = { createby: leader.username, plan_name: plan_label(form.usertype), status: 'approved' };
  const account = await add_account(
    { ...form, ...place, ...standing, is_otp: '1' },
    taken,
    async ({ id }) => {
      // The office may have changed his type or price since the request began.
      await read_member((await account_by_id(leader.id)) ?? leader);
      // Whom the office takes in on a site is that site's.
      if (leader.usertype !== 'mainadmin') await join_site_of_parent(id);
    },
  );
  send_sign_in_details(form, account);
  return { usertype: form.usertype, username: account.username };
}
