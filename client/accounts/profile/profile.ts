/** What the profile page shows of the service's answer. */
export interface Profile {
  owner_name: string;
  shop_name: string;
  mobile_no: string;
  email_id: string;
  kyc_status: string;
  dob: string | null;
  details: { label: string; value: string }[];
}
