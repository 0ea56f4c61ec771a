import type { Actions } from '../frame/endpoint.ts';
import * as applications from './desk/applications.ts';
import * as decisions from './desk/decisions.ts';
import * as lists from './desk/lists.ts';
import * as psa_requests from './desk/psa-requests.ts';

/** The desk of PAN and token orders, what waits, and the agents of UTI and insurance. */
export const uti_admin: Actions = {
  coupon_check: decisions.coupon_check,
  coupon_resolve: decisions.coupon_resolve,
  insurance_report: lists.insurance_report,
  pending_services: lists.pending_services,
  psa_agents: lists.psa_agents,
  psa_check: psa_requests.psa_check,
  psa_code: psa_requests.psa_code,
  psa_reset: psa_requests.psa_reset,
  service_refund: decisions.service_refund,
  svc_check: decisions.svc_check,
  svc_force: decisions.svc_force,
  svc_history: lists.svc_history,
  uti_detail: applications.uti_detail,
  uti_objection: applications.uti_objection,
  uti_receipt: applications.uti_receipt,
  uti_track: applications.uti_track,
  uti_users: lists.uti_users,
  uti_wallet_list: lists.uti_wallet_list,
  uti_wallet_refund: decisions.uti_wallet_refund,
};
