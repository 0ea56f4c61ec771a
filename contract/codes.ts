// How long a one-time code counts, in seconds.

/** One that signs in or sets a new password. */
export const ACCOUNT_CODE_SECONDS = 300;

/** One that proves the mobile number of somebody new, who still has a form to fill in. */
export const NEW_MOBILE_CODE_SECONDS = 600;

/** The one of an Aadhaar, with the captcha before it. */
export const KYC_CODE_SECONDS = 900;
