import { type Actions, type Handler, joined } from '../frame/endpoint.ts';
import { connection_actions } from './mobikwik/connection.ts';
import { mk_test } from './mobikwik/test-console.ts';
import { uat_actions } from './mobikwik/uat-runner.ts';
import { change_actions } from './office/changes.ts';
import { import_actions } from './office/import-actions.ts';
import { list_actions } from './office/lists.ts';

/** The console's actions about the catalogue of billers and about MobiKwik. */
export const bills_admin: Actions = joined<Handler>({
  change_actions,
  connection_actions,
  import_actions,
  list_actions,
  test_console: { mk_test },
  uat_actions,
});
