/*
 * Tries a promo code against an imagined order and shows whether it would pay, how much and why.
 * What was typed is kept raw in `typed`; each render derives from it the code, the services that
 * the code allows and `asked`, the values really shown and sent. Changing a field removes the last
 * answer, so a result on screen belongs to the values beside it.
 */
import { useState } from 'react';
import { members_of } from '../../../contract/promo.ts';
import type { ListedPromo, PromoOptions, PromoTrial } from '../../../contract/promo-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { typedDecimal } from '../../kit/typed-decimal.ts';
import { useAction } from '../../kit/useAction.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { choicesOf } from './words.ts';

/**
 * Shared with the report tab, which takes the same props.
 */
export interface TabProps {
  codes: ListedPromo[];
  options: PromoOptions;
  /** The number of the code whose card led here. */
  chosen: string;
}

/**
 * The ids become strings because select values are text; `chosen` and `typed.id` are compared in
 * that form.
 */
export const codeChoices = (codes: ListedPromo[]) =>
  codes.map(({ id, code }) => ({ value: String(id), label: code }));

export function PromoTest({ codes, options, chosen }: TabProps) {
  // `chosen` counts only when the tab is mounted. The empty strings mean that nothing has been
  // picked yet.
  const [typed, setTyped] = useState({
    id: chosen,
    username: '',
    service: '',
    amount: '',
    method: '',
    operator: '',
  });
  const [trial, setTrial] = useState<PromoTrial>();
  const { err, busy, run } = useAction();

  // Falls back to the first code if none was chosen or the chosen one is gone from the list. With
  // an empty list it is undefined, and `ready` then stays false.
  const code = codes.find(({ id }) => String(id) === typed.id) ?? codes[0];
  // The services that the code is limited to. An empty list means no limit, so the next line then
  // offers all of them.
  const own = members_of(code?.services ?? '');
  const services = options.services.filter(({ id }) => own.length === 0 || own.includes(id));
  // Keeps the picked service while the code allows it, and otherwise takes the code's first one,
  // or 'addmoney' for a code without a limit. With 'b' picked, a code limited to 'a' tests 'a'.
  const service = services.some(({ id }) => id === typed.service) ? typed.service : (own[0] ?? 'addmoney');
  // The fields read their values from here and the request sends the same ones, so both agree even
  // after a fallback. `typed` keeps the original pick, which returns when a code that allows it is
  // selected again.
  const asked = { ...typed, id: String(code?.id ?? ''), service };
  const ready = code && typed.username.trim() && Number(typed.amount) > 0;

  // Value and handler for one field, to be spread into it. `keep` filters the text before it is
  // stored, as the amount does with `typedDecimal`; the default, String, leaves it unchanged.
  const bound = (key: keyof typeof typed, keep: (text: string) => string = String) => ({
    value: asked[key],
    onChange(text: string) {
      setTyped({ ...typed, [key]: keep(text) });
      setTrial(undefined);
    },
  });
  // The old answer goes first, so that a failed call leaves no earlier result standing beside the
  // error. Errors are not caught here but pass to `run`.
  async function check() {
    setTrial(undefined);
    setTrial(await callAdmin('promo_test', { ...asked, username: typed.username.trim(), _quiet: true }));
  }
  // The type is added to the name so that operators with the same name can be told apart in the
  // list.
  const operators = options.operators.map(({ id, name, type }) => ({ id, name: `${name} · ${type}` }));
  return (
    <Card
      title="Test a code"
      note="Pick a customer and an order. You see exactly what the rules say. Nothing is paid, nothing is saved. Works for codes that are still OFF too."
    >
      <form
        className="grid grid-cols-1 items-end gap-3 wide:grid-cols-3"
        onSubmit={(event) => {
          event.preventDefault();
          if (ready) void run(check);
        }}
      >
        <SelectField label="Code" options={codeChoices(codes)} {...bound('id')} />
        <TextField label="Customer username" autoCapitalize="characters" {...bound('username')} />
        <SelectField label="Service" options={choicesOf(services)} {...bound('service')} />
        <TextField label="Order amount (₹)" inputMode="decimal" {...bound('amount', typedDecimal)} />
        {service === 'addmoney' ? (
          <SelectField
            label="Gateway"
            placeholder="Any"
            options={choicesOf(options.methods)}
            {...bound('method')}
          />
        ) : (
          <SelectField
            label="Operator"
            placeholder="Any"
            options={choicesOf(operators)}
            {...bound('operator')}
          />
        )}
        <Button type="submit" className="min-h-12" busy={busy} disabled={!ready}>
          Check
        </Button>
        <div className="col-span-full empty:hidden">
          <ErrorBox msg={err} />
          {trial && (
            <div
              role="status"
              className={`rounded-field px-4 py-3 text-dense ${trial.ok ? 'bg-ok-tint text-ok' : 'bg-bad-tint text-bad'}`}
            >
              <p className="font-semibold text-lg">
                {trial.ok ? `${trial.user} gets ₹${trial.bonus}` : 'No bonus'}
              </p>
              <p>{trial.why}</p>
              <p className="text-soft">{trial.note}</p>
            </div>
          )}
        </div>
      </form>
    </Card>
  );
}
