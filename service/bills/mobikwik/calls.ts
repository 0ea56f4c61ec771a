/*
 * Reads the log of MobiKwik calls and prepares its rows for the screen. logged_calls puts the
 * condition's text and `most` straight into the SQL, so both must come from the code; what a user
 * typed belongs in the bound values. Its rows still hold auth and the unmasked response, and must
 * pass through without_token or shown_call before they leave the server.
 */
import type { MobikwikLogRow } from '../../../contract/biller-desk.ts';
import type { MobikwikCall } from '../../../contract/routing-desk.ts';
import type { Condition } from '../../database/conditions.ts';
import { fetch_all } from '../../database/sql.ts';
import { masked } from '../../routing/mobikwik/exchange.ts';

export type LoggedCall = MobikwikLogRow & { auth: string };

/** Rows of the log, newest first. */
export const logged_calls = ([where, ...values]: Condition, most: number): Promise<LoggedCall[]> =>
  fetch_all(
    `SELECT id, endpoint, order_id, url, auth, COALESCE(plain_request, '') AS plain_request,
       COALESCE(encrypted_request, '') AS encrypted_request, COALESCE(response, '') AS response, http_code,
       COALESCE(error, '') AS error, created_at
     FROM mk_log WHERE ${where} ORDER BY id DESC LIMIT ${most}`,
    values,
  );

/** No screen shows a token, whichever host gave it. */
export const without_token = ({ auth: _, ...row }: LoggedCall): MobikwikLogRow => ({
  ...row,
  response: masked(row.response),
});

/**
 * Names each field it passes on, so a column added to the query stays off the screen until it is
 * added here. auth is left out in this way.
 */
export const shown_call = (row: LoggedCall): MobikwikCall => ({
  call: row.endpoint,
  time: row.created_at,
  http: row.http_code,
  url: row.url,
  request: row.plain_request,
  encrypted: row.encrypted_request,
  response: masked(row.response),
  error: row.error,
});
