/** What the profile page shows of the service's answer. */
export interface Profile {
  owner_name: string;
  shop_name: string;
  mobile_no: string;
  email_id: string | null;
  /** He has asked us to delete the account. */
  leaves: boolean;
  kyc_status: string;
  dob: string | null;
  details: { label: string; value: string }[];
}

/** What a section of the page gets. */
export interface Shown {
  profile: Profile;
  reload: () => Promise<unknown>;
}
