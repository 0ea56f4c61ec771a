import { digits_of } from '../../../contract/digits.ts';

/** What a member's papers say; empty where nothing is known. */
export interface MemberDocInfo {
  name: string;
  shop: string;
  username: string;
  role: string;
  mobile: string;
  email: string;
  /** One line, with state and PIN code. */
  address: string;
  dob: string;
  joined: string;
  photo: string;
  kyc: string;
  plan: string;
  /** The site's name, helpline, e-mail and host. */
  company: string;
  support: string;
  supportMail: string;
  site: string;
}

const ROLES = new Map([
  ['supdistributor', 'Super Distributor'],
  ['apipartner', 'API Partner'],
  ['mainadmin', 'Administrator'],
  ['wluser', 'White Label Partner'],
]);

export const docRoleLabel = (role: string) =>
  ROLES.get(role.toLowerCase()) ?? role.charAt(0).toUpperCase() + role.slice(1).toLowerCase();

export const isVerified = ({ kyc }: MemberDocInfo) => kyc === 'Completed';

export const certificateNumber = ({ username, joined }: MemberDocInfo) =>
  `${username}-${digits_of(joined, 8) || '00000000'}`;
