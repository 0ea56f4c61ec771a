/** How long a code counts that was sent to sign in or to set a new password. */
export const ACCOUNT_CODE_SECONDS = 300;

/** How long a code counts that proves the mobile number of somebody new, who still has to fill in a form. */
export const NEW_MOBILE_CODE_SECONDS = 600;
