// The services that the operator can switch off, in the order in which he sees them.

/** The cards on which he finds their switches. */
export const SERVICE_GROUPS = ['Recharge', 'Bills', 'PAN & identity', 'Other services'] as const;

type Service = { label: string; group: (typeof SERVICE_GROUPS)[number]; on: boolean };

export const SERVICES = {
  mobile: { label: 'Mobile recharge', group: 'Recharge', on: true },
  dth: { label: 'DTH recharge', group: 'Recharge', on: true },
  googleplay: { label: 'Google Play', group: 'Recharge', on: true },
  bills: { label: 'Bill payments', group: 'Bills', on: true },
  findpan: { label: 'Find PAN', group: 'PAN & identity', on: true },
  tokens: { label: 'UTI tokens & PSA', group: 'Other services', on: true },
  insurance: { label: 'Insurance', group: 'Other services', on: true },
  nsdl: { label: 'NSDL PAN', group: 'PAN & identity', on: true },
  utipan: { label: 'UTI PAN (49A)', group: 'PAN & identity', on: false },
  epan: { label: 'e-PAN (Religare)', group: 'PAN & identity', on: false },
  upi_qr: { label: 'My shop QR', group: 'Other services', on: false },
  bankacc: { label: 'Bank account opening', group: 'Other services', on: false },
  utiagent: { label: 'UTI E-Wallet PAN', group: 'Other services', on: false },
  upiatm: { label: 'UPI ATM', group: 'Other services', on: false },
  panapi: { label: 'NSDL Offline (new PAN / correction)', group: 'PAN & identity', on: false },
  giftcards: { label: 'Gift cards', group: 'Other services', on: false },
} as const satisfies Record<string, Service>;

export type ServiceKey = keyof typeof SERVICES;
export const SERVICE_KEYS = Object.keys(SERVICES) as ServiceKey[];

/** Every key with its switch. */
export type ServiceSwitches = Record<ServiceKey, boolean>;

/** One switch as the console shows it. */
export type ServiceSwitch = { key: ServiceKey } & Service;
