/*
 * Holds the wording for KYC pictures and e-KYC fields, apart from the components that show it. An
 * e-KYC field without an entry appears under its raw key in the sheet.
 */
import type { KycPictureKey } from '../../../contract/kyc.ts';

/**
 * The `Record` type demands a label for every picture kind, so a new kind will not compile until
 * it is named here.
 */
export const kycPictureLabels: Record<KycPictureKey, string> = {
  aadhaar_image: 'Aadhaar front / photo',
  aadhaar_back: 'Aadhaar back',
  selfie_image: 'Selfie',
  pan_image: 'PAN card',
};

/** Fields of the Aadhaar e-KYC answer, nested ones written with a dot. */
export const ekycFieldLabels: Record<string, string> = {
  name: 'Name',
  dob: 'Date of birth',
  gender: 'Gender',
  care: 'Care of',
  uid: 'Aadhaar',
  mobile: 'Aadhaar mobile',
  'address.house': 'House',
  'address.street': 'Street',
  'address.landmark': 'Landmark',
  'address.loc': 'Locality',
  'address.vtc': 'Village / town',
  'address.po': 'Post office',
  'address.subdist': 'Sub-district',
  'address.dist': 'District',
  'address.state': 'State',
  'address.pincode': 'PIN code',
  'address.country': 'Country',
};
