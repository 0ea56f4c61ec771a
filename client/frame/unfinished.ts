// What is under way in a tab, by its place in the storage. None of it may outlive the session.

import { tabStorage } from './storage.ts';

/** A PAN application, with a customer's Aadhaar number and photo. */
export const PAN_DRAFT = 'kavro_paam_draft';
/** The forms of other services, with what a customer has told about himself. */
export const UTI_PAN_DRAFT = 'kavro_uti_draft';
export const NSDL_DRAFT = 'kavro_nsdl_draft';
/** What a new member has told his leader. */
export const NEW_MEMBER_DRAFT = 'kavro_member_draft';
/** A question to the office. */
export const QUERY_DRAFT = 'kavro_query_draft';
/** The step of a KYC whose code is awaited. */
export const KYC_STEP = 'kavro_kyc_code';

const ALL = [PAN_DRAFT, UTI_PAN_DRAFT, NSDL_DRAFT, NEW_MEMBER_DRAFT, QUERY_DRAFT, KYC_STEP];

export function forgetUnfinished() {
  for (const key of ALL) tabStorage.remove(key);
}
