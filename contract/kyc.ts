// The identity check of a member, and the office's review of it.

import type { UserType } from './account.ts';

/** The pictures of a check, in the order in which the office sees them. */
export const KYC_PICTURES = ['aadhaar_image', 'aadhaar_back', 'selfie_image', 'pan_image'] as const;

export type KycPictureKey = (typeof KYC_PICTURES)[number];

export const LARGEST_KYC_PICTURE = 2 * 1024 * 1024;

export type KycStatus = {
  kyc_status: string;
  can_submit: boolean;
  /** Whether a one-time code can complete it, and not only the office. */
  by_code: boolean;
};

/** The picture is Base64 of a PNG, or a data address. */
export type KycCaptcha = { captcha_image: string | null; captcha_token: string };

export type KycProfile = {
  owner_name: string;
  username: string;
  usertype: UserType;
  kyc_status: string;
  mobile_no: string | null;
  email_id: string | null;
  shop_name: string;
  dob: string | null;
  gender: string | null;
  pan_no: string;
  uid_no: string;
  address: string | null;
  state: string;
  pin_code: string;
  date_time: string;
};

export type KycRow = KycProfile & { id: number; has_docs: boolean };

export type KycDetail = {
  profile: KycProfile;
  method: string;
  /** Goes back with the decision, which then counts for these papers only. 0 when there are none. */
  submission: number;
  /** The provider's record; the fields of a nested object stand as "address.house". */
  ekyc: Record<string, string>;
  images: KycPictureKey[];
  /** Pictures that were sent, and whose files are gone or damaged. */
  lost: KycPictureKey[];
};
