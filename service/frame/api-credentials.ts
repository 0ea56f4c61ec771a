import { fetch_one, type Row } from '../database/sql.ts';

/** The address and credentials of a single outside service. */
export const api_credentials = async (api_id: number): Promise<Row> =>
  (await fetch_one('SELECT * FROM api WHERE api_id = ?', [api_id])) ?? {};
