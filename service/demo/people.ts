/*
 * Holds the accounts with which a demo world begins, and the rights of its employee. `createby`
 * links them into a chain: the administrator stands over the white label and the API partner, the
 * white label over a super distributor and a distributor of its own, and the retailers hang below
 * the distributors. An entry may name only accounts that stand earlier in the list, because
 * wallets are loaded from the top down. Other code finds these people by username or usertype, so
 * those values cannot be changed here alone.
 */
import type { UserType } from '../../contract/account.ts';

/**
 * Spread into each person, so the names of these fields are those of the account. The newcomers of
 * the demo's past copy all but the address from the first retailer.
 */
type Place = {
  address: string;
  state: string;
  state_name: string;
  district_name: string;
  taluka_name: string;
  pin_code: string;
};

/**
 * In the table each loader has more than he hands to those directly below: the white label has
 * 420,000 against 250,000 and 20,000. Keep it so when adding a person or raising a load.
 */
export type Person = Place & {
  /**
   * The name under which errands find him. 'ADMIN' acts for the office, and 'RT1000001' is the
   * shop that the PAN errands use and that newcomers are modelled on.
   */
  username: string;
  /**
   * Decides more than a label: 'wluser' is signed in on the white-label host, the partner's orders
   * look for 'apipartner', and the test checks the balance of each 'retailer'.
   */
  usertype: UserType;
  /** The account above in the chain, which also loads the wallet. */
  createby: string;
  /** Who sent him the link to register. */
  referred_by?: string;
  /** He is at home on the white-label site. */
  white_label?: true;
  /**
   * Empty for the employee, who sells nothing and has no place in the chain.
   */
  plan_name: string;
  owner_name: string;
  shop_name: string;
  /**
   * These run from 9820010001 to 9820010010, and the newcomers have others, so nobody shares a
   * number. None ends in the nineties, which would ask the simulators for an outcome.
   */
  mobile_no: string;
  email_id: string;
  pan_no: string;
  /**
   * Twelve digits kept as text. The endings here go from 01 to 10, also clear of the nineties.
   */
  uid_no: string;
  /**
   * Year first, as in 1991-11-02. Forms that want the day first have to turn it round.
   */
  dob: string;
  /**
   * 'Male' or 'Female' in the table. The type is a plain string, so the compiler does not catch
   * another spelling.
   */
  gender: string;
  /** Rupees put into the wallet on the first day. */
  load: number;
  /** Own prices: p-coupon, e-coupon, NSDL PAN, UTI PAN, Find PAN. Each level pays more than the one above. */
  prices: [number, number, number, number, number];
};

/**
 * Takes the state's code and name as a pair, so that the two are written side by side and not
 * mixed up with the other strings.
 */
const place = (
  address: string,
  [state, state_name]: [string, string],
  district_name: string,
  taluka_name: string,
  pin_code: string,
): Place => ({ address, state, state_name, district_name, taluka_name, pin_code });

const MUMBAI = place('4 Marine Lines', ['19', 'Maharashtra'], 'Mumbai', 'Mumbai', '400020');
/**
 * Home of the first retailer, so a change here also moves everyone who joins later in the diary.
 */
const PUNE = place('12 Laxmi Road', ['19', 'Maharashtra'], 'Pune', 'Haveli', '411030');
/**
 * Shared by the second retailer and both people below the white label's own distributor line, so a
 * retailer need not live where his distributor does.
 */
const NASHIK = place('7 College Road', ['19', 'Maharashtra'], 'Nashik', 'Nashik', '422005');
/**
 * The only place outside Maharashtra, used by the API partner.
 */
const JAIPUR = place('21 Station Road', ['27', 'Rajasthan'], 'Jaipur', 'Jaipur', '302006');

/** From the top of the chain downwards: whoever loads a wallet stands above it. */
export const PEOPLE: Person[] = [
  {
    username: 'ADMIN',
    usertype: 'mainadmin',
    createby: '',
    plan_name: 'Administrator',
    owner_name: 'MEERA KULKARNI',
    shop_name: 'Kavro',
    mobile_no: '9820010001',
    email_id: 'admin@kavro.example',
    pan_no: 'AKVPK1001A',
    uid_no: '220010010001',
    dob: '1979-04-12',
    gender: 'Female',
    load: 1_020_000,
    prices: [90, 60, 90, 90, 10],
    ...MUMBAI,
  },
  {
    username: 'WL1000001',
    usertype: 'wluser',
    createby: 'ADMIN',
    plan_name: 'White Label',
    owner_name: 'ANIL DESHPANDE',
    shop_name: 'Gaon Seva',
    mobile_no: '9820010002',
    email_id: 'anil@kavro.example',
    pan_no: 'BKVPD1002B',
    uid_no: '220010010002',
    dob: '1975-09-30',
    gender: 'Male',
    load: 420_000,
    prices: [93, 63, 94, 93, 15],
    ...MUMBAI,
  },
  {
    username: 'SD1000001',
    usertype: 'supdistributor',
    createby: 'WL1000001',
    plan_name: 'Super Distributor',
    owner_name: 'FARHAN SHAIKH',
    shop_name: 'Shaikh Distributors',
    mobile_no: '9820010003',
    email_id: 'farhan@kavro.example',
    pan_no: 'CKVPS1003C',
    uid_no: '220010010003',
    dob: '1983-01-05',
    gender: 'Male',
    load: 250_000,
    prices: [96, 66, 98, 96, 20],
    ...PUNE,
  },
  {
    username: 'DT1000001',
    usertype: 'distributor',
    createby: 'SD1000001',
    plan_name: 'Distributor',
    owner_name: 'SUNITA PAWAR',
    shop_name: 'Pawar Agencies',
    mobile_no: '9820010004',
    email_id: 'sunita@kavro.example',
    pan_no: 'DKVPP1004D',
    uid_no: '220010010004',
    dob: '1986-07-19',
    gender: 'Female',
    load: 100_000,
    prices: [101, 68, 102, 101, 25],
    ...PUNE,
  },
  {
    username: 'RT1000001',
    usertype: 'retailer',
    createby: 'DT1000001',
    plan_name: 'Retailer',
    owner_name: 'RAVI JADHAV',
    shop_name: 'Jadhav Mobile Shop',
    mobile_no: '9820010005',
    email_id: 'ravi@kavro.example',
    pan_no: 'EKVPJ1005E',
    uid_no: '220010010005',
    dob: '1991-11-02',
    gender: 'Male',
    load: 25_000,
    prices: [107, 72, 107, 107, 30],
    ...PUNE,
  },
  {
    username: 'RT1000002',
    usertype: 'retailer',
    createby: 'DT1000001',
    referred_by: 'RT1000001',
    plan_name: 'Retailer',
    owner_name: 'LATA BHOSALE',
    shop_name: 'Bhosale General Store',
    mobile_no: '9820010006',
    email_id: 'lata@kavro.example',
    pan_no: 'FKVPB1006F',
    uid_no: '220010010006',
    dob: '1988-03-24',
    gender: 'Female',
    load: 10_000,
    prices: [107, 72, 107, 107, 30],
    ...NASHIK,
  },
  {
    username: 'AP1000001',
    usertype: 'apipartner',
    createby: 'ADMIN',
    plan_name: 'API Partner',
    owner_name: 'KARAN MATHUR',
    shop_name: 'Mathur Software',
    mobile_no: '9820010007',
    email_id: 'karan@kavro.example',
    pan_no: 'GKVPM1007G',
    uid_no: '220010010007',
    dob: '1990-06-08',
    gender: 'Male',
    load: 50_000,
    prices: [101, 68, 102, 101, 25],
    ...JAIPUR,
  },
  {
    username: 'ST1000001',
    usertype: 'staff',
    createby: '',
    plan_name: '',
    owner_name: 'POOJA NAIR',
    shop_name: '',
    mobile_no: '9820010008',
    email_id: 'pooja@kavro.example',
    pan_no: 'HKVPN1008H',
    uid_no: '220010010008',
    dob: '1996-12-15',
    gender: 'Female',
    load: 0,
    prices: [0, 0, 0, 0, 0],
    ...MUMBAI,
  },
  {
    username: 'DT1000002',
    usertype: 'distributor',
    createby: 'WL1000001',
    white_label: true,
    plan_name: 'Distributor',
    owner_name: 'GANESH MORE',
    shop_name: 'More Seva Kendra',
    mobile_no: '9820010009',
    email_id: 'ganesh@gaonseva.example',
    pan_no: 'JKVPM1009J',
    uid_no: '220010010009',
    dob: '1984-02-27',
    gender: 'Male',
    load: 20_000,
    prices: [101, 68, 102, 101, 25],
    ...NASHIK,
  },
  {
    username: 'RT1000003',
    usertype: 'retailer',
    createby: 'DT1000002',
    white_label: true,
    plan_name: 'Retailer',
    owner_name: 'KAVITA GAIKWAD',
    shop_name: 'Gaikwad Xerox',
    mobile_no: '9820010010',
    email_id: 'kavita@gaonseva.example',
    pan_no: 'KKVPG1010K',
    uid_no: '220010010010',
    dob: '1993-08-11',
    gender: 'Female',
    load: 5_000,
    prices: [107, 72, 107, 107, 30],
    ...NASHIK,
  },
];

/** An employee at the order desk, who may look and answer but decides nothing that costs money. */
export const STAFF_RIGHTS = [
  'overview',
  'view_orders',
  'check_status',
  'view_users',
  'support',
  'kyc_view',
  'kyc_decide',
];
