// What the screens of the partners' API and its service tell each other.

/** What partners can order, as their callbacks name it. */
export const PARTNER_SERVICES = ['recharge', 'nsdl', 'findpan', 'coupon', 'psa'] as const;
export type PartnerService = (typeof PARTNER_SERVICES)[number];

export type AllowedIp = { id: number; ip: string };

export type CallbackAddresses = { callback: string; nsdl_callback_url: string };

/** Given once, by the answer that makes them. */
export type NewKeys = { api_key: string; secret: string };

export type Access = CallbackAddresses & { has_key: boolean; ips: AllowedIp[] };

export type ApiInfo = Access & { docs_url: string; endpoint: string };

export type PartnerRow = Access & { id: number; owner_name: string; username: string; mobile_no: string };

export const may_use_api = ({ usertype }: { usertype: string }): boolean =>
  usertype === 'apipartner' || usertype === 'mainadmin';

export const ONLY_FOR_PARTNERS = 'API access is only for API partner accounts.';
