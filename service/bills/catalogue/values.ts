import { createContext, Script } from 'node:vm';
import type { Biller, BillerInput } from '../../../contract/biller-desk.ts';
import type { CustomerField } from '../../../contract/bills.ts';
import { bad_input } from '../../frame/errors.ts';
import { without_markup } from '../../frame/text.ts';
import { inputs_of, value_list } from './billers.ts';

/** By the input's position. */
export type Values = Record<string, string>;

/** The sheet has patterns and hints in one column. */
const is_pattern = (rx: string): boolean => /[\^$[\](){}|+*?\\]/.test(rx);

export const customer_fields = (biller: Biller): CustomerField[] =>
  inputs_of(biller).flatMap(({ n, rx, opt, fx, list = '' }, i) =>
    fx ? [] : [{ i, label: n, optional: Boolean(opt), list, hint: is_pattern(rx) ? '' : rx }],
  );

const trial = new Script('new RegExp(pattern).test(value)');
const apart = createContext({ pattern: '', value: '' });

const spent = () => process.threadCpuUsage().user;

/** A stranger wrote the pattern, and it could take years: out of time is no match. One that is no pattern refuses nothing. */
export function matches(rx: string, value: string): boolean {
  Object.assign(apart, { pattern: rx.startsWith('^') ? rx : `^(?:${rx})$`, value });
  const begun = spent();
  do {
    try {
      return trial.runInContext(apart, { timeout: 100 });
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'ERR_SCRIPT_EXECUTION_TIMEOUT')
        return (error as Error).name === 'SyntaxError';
    }
    // On a busy machine others may have had that time, and a right number would be called wrong.
  } while (spent() - begun < 50_000);
  return false;
}

async function checked({ n: label, rx, opt, fx, list }: BillerInput, typed: string): Promise<string> {
  if (fx) return fx;
  const value = without_markup(typed);
  if (!value && !opt) throw bad_input(`Enter: ${label}`);
  if (!value) return '';
  if (Buffer.byteLength(value) > 120) throw bad_input(`${label} is too long.`);
  if (list) {
    if (!(await value_list(list)).some(({ v }) => v === value))
      throw bad_input(`Pick ${label} from the list.`);
  } else if (is_pattern(rx) && !matches(rx, value))
    throw bad_input(`Check ${label}: it is not in the right format.`);
  return value;
}

/** What the customer typed, with the fixed values and without what he may leave out. */
export async function mkbill_values(biller: Biller, typed: Map<string, string>): Promise<Values> {
  const values: Values = {};
  for (const [at, input] of inputs_of(biller).entries()) {
    const value = await checked(input, typed.get(String(at)) ?? '');
    if (value) values[at] = value;
  }
  return values;
}

/** The values under the names that one of the provider's calls gives them; without a name one is not sent. */
export const named_values = (
  biller: Biller,
  values: Values,
  name_of: (input: BillerInput) => string,
): Values =>
  Object.fromEntries(
    inputs_of(biller).flatMap((input, at) =>
      values[at] && name_of(input) ? [[name_of(input), values[at]]] : [],
    ),
  );
