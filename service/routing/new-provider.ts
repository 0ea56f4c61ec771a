/*
 * Sets up a provider in one transaction: its row in `apis`, a row in `api_operator` for each
 * operator, then the codes for the active ones. If a step fails, none of it stays.
 */
import { insertion } from '../database/insertion.ts';
import { atomic, execute, fetch_all, insert, type Row } from '../database/sql.ts';
import type { Operator } from '../money/operators.ts';

/** A new provider is off and lists every operator; `code_for` gives the active ones their codes. */
export const add_provider = (
  row: Row & { api_name: string },
  code_for?: (name: string, type: string) => string,
): Promise<number> =>
  atomic(async () => {
    const api_id = await insert(...insertion('apis', row));
    await execute(
      `INSERT INTO api_operator (api_id, api_name, operator_name, operator_type)
       SELECT ?, ?, operator_name, operator_type FROM operator_code`,
      [api_id, row.api_name],
    );
    const active = code_for
      ? await fetch_all<Operator>("SELECT * FROM operator_code WHERE is_active = '1'")
      : [];
    for (const { operator_name, operator_type } of active) {
      const code = code_for?.(operator_name, operator_type);
      // An empty code is skipped, so that operator's row stays as the INSERT above left it, like
      // the rows of operators that are not active.
      if (code)
        await execute(
          'UPDATE api_operator SET operator_id = ? WHERE api_id = ? AND operator_name = ? AND operator_type = ?',
          [code, api_id, operator_name, operator_type],
        );
    }
    return api_id;
  });
