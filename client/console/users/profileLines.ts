/*
 * Turns the raw fields of an account into labelled text for its profile. GROUPS fixes which keys
 * are shown, in what order and by which formatter; `profileGroups` looks each key up, drops what a
 * complete answer does not carry, and adds the bank details at the end if there are some.
 */
import { state_name } from '../../../contract/indian-states.ts';
import { dateText, formatMoney } from '../../kit/format.ts';
import { personName } from '../../kit/people.ts';
import { inWords } from '../../kit/words.ts';
import { orDash, yesNo } from '../words.ts';

type Values = Record<string, unknown>;
type Shown = (value: unknown) => string;

/** What an answer does not carry is not known to be "No". */
const known =
  (shown: Shown): Shown =>
  (value) =>
    value === undefined ? '-' : shown(value);
/**
 * Only undefined becomes "-" here; null, 0 and '' are answers and go on to `yesNo`.
 */
const flag = known(yesNo);
const money = known(formatMoney);
/**
 * Needs no `known` around it, since `orDash` deals with the empty case after the wording.
 */
const words: Shown = (value) => orDash(inWords(value));
const time: Shown = (value) => orDash(dateText(value));
/**
 * For one('Uploaded', 'None'), true gives "Uploaded", false gives "None" and undefined gives "-".
 */
const one = (yes: string, no: string) => known((value) => (value ? yes : no));

/**
 * The order written here is the order on the screen. An entry without a third element is shown
 * through `orDash`; a key that is misspelt raises no type error, as keys are plain strings.
 */
const GROUPS: Record<string, readonly (readonly [label: string, key: string, shown?: Shown])[]> = {
  Identity: [
    ['Name', 'owner_name', (name) => personName(orDash(name))],
    ['Shop', 'shop_name'],
    ['Mobile', 'mobile_no'],
    ['Email', 'email_id'],
    ['Gender', 'gender'],
    ['Date of birth', 'dob'],
    ['PAN', 'pan_no'],
    ['Aadhaar', 'uid_no'],
  ],
  Address: [
    ['Address', 'address'],
    ['Taluka', 'taluka_name'],
    ['District', 'district_name'],
    ['State', 'state_name'],
    ['PIN code', 'pin_code'],
  ],
  Account: [
    ['User ID', 'id'],
    ['Username', 'username'],
    ['Type', 'usertype', words],
    ['Parent', 'createby', (value) => (value ? `@${value}` : '-')],
    ['Referred by', 'refer_id', (id) => (id ? `User ID ${id}` : '-')],
    ['Team size', 'downline'],
    ['Status', 'status', words],
    ['Joined', 'date_time', time],
    ['Last PAN or insurance sale', 'active_date_time', time],
    ['Activation UTR', 'payment_utr'],
    ['Plan', 'plan_name'],
    ['Package', 'package_name'],
    ['Wallet', 'balance', money],
    ['Backup balance', 'backup_balance'],
    ['Delete requested', 'delete_requested', flag],
    ['Admin note', 'remark'],
  ],
  KYC: [
    ['KYC status', 'kyc_status'],
    ['KYC flag', 'is_kyc'],
    ['KYC documents', 'has_kyc_data', one('Uploaded', 'None')],
  ],
  Services: [
    ['NSDL PAN', 'nsdl_active', flag],
    ['PAN card', 'pancard_active', flag],
    ['UTI', 'uti_active', flag],
    ['Insurance', 'insurance_active', flag],
    ['Ration', 'ration_active', flag],
    ['VLE ID', 'vle_id'],
    ['New VLE ID', 'new_vle_id'],
    ['New VLE status', 'new_vle_id_status'],
    ['UTI PSA ID', 'psanew_vle_id'],
    ['UTI PSA status', 'psanew_vle_id_status'],
    ['Insurance ID', 'insurance_id'],
    ['BC ID', 'bc_id'],
    ['UPI ID', 'upi_id'],
    ['NSDL ID charge', 'nsdl_id_charge'],
    ['UTI earning', 'e_uti'],
  ],
  Rates: [
    ['NSDL price', 'p_nsdl'],
    ['e-PAN rate', 'e_pan_rate'],
    ['White-label rate', 'wl_rate'],
  ],
  // Here the plan sets these prices, and everybody signs in by a code.
  'In an older portal': [
    ['Login OTP', 'is_otp', flag],
    ['Coupon price', 'p_coupon'],
    ['Coupon earn', 'e_coupon'],
    ['UTI price', 'p_uti'],
    ['Find PAN', 'find_pan'],
  ],
  Integration: [
    ['API only, no sign-in', 'is_apiuser', flag],
    ['Master', 'is_master', flag],
    ['Website', 'web_url'],
    ['Callback', 'callback'],
    ['NSDL callback', 'nsdl_callback_url'],
    ['App signed in', 'has_login_key', one('Has a session', 'No')],
  ],
};

/**
 * Titles and labels serve as React keys in `UserProfileBlock`, so titles must differ from one
 * another, and labels within a group.
 */
type ProfileGroup = [title: string, lines: [label: string, value: string][]];

/**
 * Everything that is known of an account, in words and in order. What a `whole` answer leaves out, such as the money
 * that is not for employees, has no line: "-" would say that there is none.
 */
export function profileGroups(values: Values, whole: boolean): ProfileGroup[] {
  // Inside this function the name hides the helper `known` above. The state is the saved name,
  // else the name found for the code in `state`, else that code itself. As the key is set in any
  // case, the State line is kept even in a whole answer.
  const known = {
    ...values,
    state_name: values.state_name || state_name(String(values.state)) || values.state,
  };
  // The filter asks whether the key is there, not whether it has a value. In a whole answer
  // without `balance` the Wallet line goes, while a `remark` of null keeps its line. Before the
  // whole answer is in, no line is dropped. A group left without lines loses its title too.
  const groups = Object.entries(GROUPS)
    .map(
      ([title, lines]): ProfileGroup => [
        title,
        lines
          .filter(([, key]) => !whole || key in known)
          .map(([label, key, shown = orDash]) => [label, shown(known[key as keyof typeof known])]),
      ],
    )
    .filter(([, lines]) => lines.length > 0);
  // These stand outside GROUPS because an empty value is to leave out the whole group, even while
  // the profile is still loading, instead of showing "-".
  const bank = orDash(values.bank_details);
  return bank === '-' ? groups : [...groups, ['Bank details', [['Saved', bank]]]];
}
