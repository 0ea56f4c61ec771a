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
