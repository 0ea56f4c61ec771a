import { AMOUNT_TYPES } from '../../../contract/routing-desk.ts';
import { fetch_all } from '../../database/sql.ts';
import type { Operator } from '../../money/operators.ts';

/** Where each change to an operator is written. */
const COLUMNS = {
  active: 'is_active',
  main_api: 'api_id',
  backup_api: 'backup_api_id',
  amount_type: 'amount_type',
} as const;

export type ChangeName = keyof typeof COLUMNS;

export const CHANGE_TITLES: Record<ChangeName, string> = {
  active: 'ON / OFF',
  main_api: 'Main API',
  backup_api: 'Backup API',
  amount_type: 'Commission type',
};

async function words_for(name: ChangeName): Promise<Record<string, string>> {
  if (name === 'active') return { 1: 'ON', 0: 'OFF' };
  if (name === 'amount_type') return AMOUNT_TYPES;
  const apis = await fetch_all<{ api_id: number; api_name: string }>('SELECT api_id, api_name FROM apis');
  return Object.fromEntries(apis.map(({ api_id, api_name }) => [api_id, api_name]));
}

/** A change for the log: what the operators have now, and which had what before, for whoever must put it back. */
export async function change_in_words(name: ChangeName, before: readonly Operator[], value: string) {
  const words = await words_for(name);
  const word = (stored: unknown) => words[String(stored)] ?? 'none';
  const from = Object.groupBy(before, (operator) => word(operator[COLUMNS[name]]));
  return {
    to: word(value),
    from: Object.fromEntries(
      Object.entries(from).map(([was, some = []]) => [was, some.map(({ operator_name }) => operator_name)]),
    ),
  };
}
