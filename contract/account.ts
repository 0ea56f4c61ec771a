export type UserType =
  'mainadmin' | 'wluser' | 'supdistributor' | 'distributor' | 'retailer' | 'apipartner' | 'staff';

/** What the office can make of an account; the administrator and his staff are none of them. */
export const MEMBER_TYPES: readonly UserType[] = [
  'retailer',
  'distributor',
  'supdistributor',
  'apipartner',
  'wluser',
];

/** To whom the office can open a service, as its forms call them. */
export const SELLER_TYPES = {
  retailer: 'Retailers',
  distributor: 'Distributors',
  supdistributor: 'Super distributors',
  apipartner: 'API partners',
};

/** The signed-in person as sign-in and `session` hand him to the client. */
export type SessionUser = {
  user_id: number;
  username: string;
  owner_name: string;
  shop_name: string;
  mobile_no: string;
  email_id: string;
  usertype: UserType;
  plan_name: string;
  /** "Completed" when done. */
  kyc_status: string;
  /** False while the activation fee is unpaid. */
  activated: boolean;
  photo_url: string;
  /** What can be spent, as rupees with two decimals. */
  balance: string;
  /** Staff only: the keys of their rights. */
  perms?: string[];
};

/**
 * Stands wherever a step gives somebody an account's keys or its money: it is asked for in its owner's name, but not always
 * by him. A clause, which a place may end with its own reason.
 */
export const call_first = (mobile_no: unknown): string =>
  `Call ${mobile_no || 'him'} first, whoever asks for this`;
