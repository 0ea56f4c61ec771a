import type { UserType } from './account.ts';

/** What `user.profile` tells a member about himself. What nobody has told yet may be null in an older account. */
export type Profile = {
  user_id: number;
  username: string;
  owner_name: string;
  shop_name: string;
  mobile_no: string | null;
  email_id: string | null;
  pan_no: string;
  uid_no: string;
  dob: string | null;
  gender: string | null;
  address: string;
  /** The id among our states. */
  state: string | null;
  state_name: string;
  pin_code: string | null;
  usertype: UserType;
  plan_name: string;
  kyc_status: string;
  /** `account_no`, `beneficiary_name` and `ifsc`; an empty list where there is none. */
  bank: Record<string, unknown> | [];
  photo_url: string;
  /** When he registered, as a text. */
  joined: string | null;
  /** He has asked us to delete the account. */
  leaves: boolean;
  /** What he may show to others. */
  details: { label: string; value: string }[];
};
