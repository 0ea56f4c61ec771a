// Bank accounts and the UPI ATM, as both halves speak of them.

export type BankStatus = {
  service_on: boolean;
  configured: boolean;
  agent: { status: string; agent_id: string; remark: string } | null;
  agent_fee: string;
  price: string;
  /** Names by their codes. */
  account_types: Record<string, string>;
  missing_profile: string[];
  email: string;
};

/** `keys_source` is "none" exactly when the keys are missing. */
export type BankSettings = {
  configured: boolean;
  keys_source: 'server file' | 'admin panel' | 'none';
  agent_fee: number;
  prices: Record<string, number>;
};

/** What withdrawals from one amount to another earn, in rupees. */
export type AtmRate = { from: number; to: number; min: number; max: number };

/** Cash is paid out in multiples of this. */
export const ATM_STEP = 100;

export type AtmStatus = {
  service_on: boolean;
  onboarded: boolean;
  kyc_ok: boolean;
  activation_fee: string;
  min: number;
  max: number;
  step: number;
  rates: AtmRate[];
  missing_profile: string[];
  profile: Record<'name' | 'pan' | 'dob' | 'city' | 'gender' | 'mobile', string>;
};

export type AtmKyc = { approved: boolean } & Record<
  'action' | 'status' | 'referenceKey' | 'pidOptionWadh' | 'aadhaar' | 'default_aadhaar',
  string
>;

/** The KYC's status between a scan and its approval. */
export const BEING_APPROVED = 'APPROVAL-PENDING';

/** What is sent of one scan: a registered device's PID block, taken apart. */
// biome-ignore format: a list of names
export const CAPTURE_KEYS = [
  'aadhaar_number', 'dc', 'ci', 'hmac', 'dpId', 'mc', 'pidDataType', 'sessionKey', 'mi', 'rdsId', 'errCode', 'errInfo',
  'fCount', 'fType', 'iCount', 'iType', 'pCount', 'pType', 'srno', 'sysid', 'ts', 'pidData', 'qScore', 'nmPoints', 'rdsVer',
] as const;

export type Capture = Record<(typeof CAPTURE_KEYS)[number], string>;

export type AtmQr = { id: number; qr_string: string; expires_in: number; amount: string };

export type WithdrawalState = 'Pending' | 'Success' | 'Failed';

export type AtmQrStatus = { state: WithdrawalState } & Record<
  'message' | 'amount' | 'commission' | 'qr_status',
  string
>;

/** How far a shop has come on its way to its first withdrawal. */
export type AgentStage = 'onboarding' | 'onboard_failed' | 'scan' | 'approval' | 'ready' | 'active';

export const MOST_SLABS = 12;

/** So many waiting agents are asked about with one press. */
export const MOST_KYC_CHECKS = 15;
