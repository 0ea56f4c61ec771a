// The services that the operator can switch off, in the order in which he sees them.

export const SERVICES = {
  mobile: { label: 'Mobile recharge', on: true },
  dth: { label: 'DTH recharge', on: true },
  googleplay: { label: 'Google Play', on: true },
  bills: { label: 'Bill payments', on: true },
  findpan: { label: 'Find PAN', on: true },
  tokens: { label: 'UTI tokens & PSA', on: true },
  insurance: { label: 'Insurance', on: true },
  nsdl: { label: 'NSDL PAN', on: true },
  utipan: { label: 'UTI PAN (49A)', on: false },
  epan: { label: 'e-PAN (Religare)', on: false },
  upi_qr: { label: 'My shop QR', on: false },
  bankacc: { label: 'Bank account opening', on: false },
  utiagent: { label: 'UTI E-Wallet PAN', on: false },
  upiatm: { label: 'UPI ATM', on: false },
  panapi: { label: 'NSDL Offline (new PAN / correction)', on: false },
  giftcards: { label: 'Gift cards', on: false },
} as const;

export type ServiceKey = keyof typeof SERVICES;

/** Every key with its switch. */
export type ServiceSwitches = Record<ServiceKey, boolean>;
