/*
 * Gathers the handlers of the desk's modules into one table of actions. The keys come from the
 * function names and are what the desk calls, such as paam_process, so renaming a handler also
 * renames the action for its callers.
 */
import type { Actions } from '../../../frame/endpoint.ts';
import { paam_doc, paam_doc_put } from './files.ts';
import { paam_apps, paam_counts, paam_pending } from './queue.ts';
import { paam_form_get, paam_form_save } from './review.ts';
import { paam_key_set, paam_settings_get, paam_settings_set, paam_test } from './settings.ts';
import {
  paam_check,
  paam_hold,
  paam_log,
  paam_pan_ready,
  paam_prefill_link,
  paam_process,
  paam_resolve,
  paam_unhold,
} from './work.ts';

export const pan_offline_admin: Actions = {
  paam_apps,
  paam_check,
  paam_counts,
  paam_doc,
  paam_doc_put,
  paam_form_get,
  paam_form_save,
  paam_hold,
  paam_key_set,
  paam_log,
  paam_pan_ready,
  paam_pending,
  paam_prefill_link,
  paam_process,
  paam_resolve,
  paam_settings_get,
  paam_settings_set,
  paam_test,
  paam_unhold,
};
