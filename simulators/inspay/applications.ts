import { new_acknowledgement } from '../pan-numbers.ts';

export type End = 'Success' | 'Failure';

/** An NSDL application as InsPay knows it. */
export interface Application {
  order: string;
  txid: string;
  mobile: string;
  kind: string;
  mode: string;
  status: End | 'Pending';
  /** The acknowledgement number, or why it failed. */
  opid: string;
  /** How it ends when it is asked about. Without it, it waits for the customer. */
  fate?: End;
  /** How often the order arrived. */
  calls: number;
  at: string;
}

/** The first end holds. */
export function end(application: Application, status: End): void {
  if (application.status !== 'Pending') return;
  application.status = status;
  application.opid = status === 'Success' ? new_acknowledgement() : 'Aadhaar e-KYC failed';
}
