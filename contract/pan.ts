// What the PAN screens and their service tell each other.

export const APPLICATION_MODES = { EKYC: 'EKYC - Instant PAN', ESIGN: 'ESIGN - Scan Based PAN' };
export const APPLICATION_TYPES = { new_pan: 'New PAN', correction: 'Correction' };

export type ApplicationMode = keyof typeof APPLICATION_MODES;
export type ApplicationType = keyof typeof APPLICATION_TYPES;

export type NsdlRate = {
  /** Activated, and with a price at which the service may be sold. */
  active: boolean;
  activated: boolean;
  price: string;
  activation_fee: string;
  application_modes: typeof APPLICATION_MODES;
};

/** An application as its shop finds it when the browser comes back. */
export type NsdlReturn = Record<'order_id' | 'name' | 'ack_no' | 'remark' | 'status', string>;

/** The form that signs a browser in at the e-PAN portal. */
export type PortalLogin = { post_url: string; field: string; token: string };

export type PanSearched = {
  order_id: string;
  state: 'success' | 'pending' | 'failed';
  pan_no?: string;
  balance?: string;
};
