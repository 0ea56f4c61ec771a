// How long a one-time code counts, in seconds, and how many digits it has.

/** One that signs in or sets a new password. */
export const ACCOUNT_CODE_SECONDS = 300;

/**
 * One that sets a new password has more digits than others: anybody may ask for it, and whoever guesses at the codes of all
 * accounts has as many tries as there are accounts.
 */
export const NEW_PASSWORD_DIGITS = 6;

/** One that proves the mobile number of somebody new, who still has a form to fill in. */
export const NEW_MOBILE_CODE_SECONDS = 600;

/** The one of an Aadhaar, with the captcha before it. */
export const KYC_CODE_SECONDS = 900;
