/*
 * Turns the name of a logged action into a phrase for the reader. A name in the table gets its
 * fixed phrase; any other is passed to `keyToWords`, after a leading 'v:' is cut off and replaced
 * by "Looked at: ".
 */
import { keyToWords } from '../../kit/json.ts';

/**
 * Reads are stored with their prefix, since the lookup uses the whole name and comes before the
 * prefix test: 'v:users' gives "Looked through the accounts", not "Looked at: …".
 */
const WORDS: Record<string, string> = {
  api_add: 'Added a provider',
  api_delete: 'Deleted a provider',
  api_operator_save: 'Changed a provider’s codes',
  api_save: 'Changed a provider',
  api_toggle: 'Switched a provider',
  operator_active: 'Switched an operator',
  operator_add: 'Added an operator',
  operator_amount_type: 'Changed a commission type',
  operator_backup_api: 'Changed a backup API',
  operator_main_api: 'Changed a main API',
  operators_bulk: 'Changed operators together',
  plan_add: 'Created a plan',
  plan_delete: 'Deleted a plan',
  plan_save: 'Changed rates',
  recharge_check: 'Asked the provider',
  recharge_dispute: 'Decided a dispute',
  recharge_force: 'Decided a recharge',
  recharge_resend: 'Sent a recharge again',
  services_save: 'Switched a service',
  staff_denied: 'Was refused',
  staff_ip_denied: 'Was refused from this network',
  user_move: 'Moved an account',
  user_reset: 'Reset a password or PIN',
  user_status: 'Changed an account’s status',
  user_update: 'Edited an account',
  wallet_adjust: 'Adjusted a wallet',
  'v:global_search': 'Searched everything',
  'v:user_get': 'Looked at an account',
  'v:users': 'Looked through the accounts',
};

/** What somebody did, as one says it. */
export const actionWords = (action: string) =>
  WORDS[action] ??
  (action.startsWith('v:') ? `Looked at: ${keyToWords(action.slice(2))}` : keyToWords(action));
