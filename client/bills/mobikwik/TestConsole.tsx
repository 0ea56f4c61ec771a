/*
 * Sends one chosen MobiKwik test call with hand-typed fields. A table maps each kind of call to
 * its button and its inputs, so the chips, the form and the request are all driven by the selected
 * key. The PIN field belongs to the payment kind and the new-token tick to the token kind. The
 * outcome is shown as a message, while `onRun` lets the parent refresh what it shows after each
 * call.
 */
import { useState } from 'react';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

/**
 * The outer key is sent as `kind`, and each inner key is sent as the name of a request field, so
 * renaming either changes the request and not just the screen. The inner values are only labels.
 * An empty field map, as for `token` and `balance`, leaves the grid without inputs, and
 * `empty:hidden` then removes it.
 */
const mobikwikTestSteps: Record<string, [button: string, fields: Record<string, string>]> = {
  token: ['1-2 Token', {}],
  balance: ['3-4 Balance', {}],
  validate: [
    '5-6 Validation',
    {
      cn: 'Mobile number',
      op: 'Operator id',
      cir: 'Circle id',
      amt: 'Amount',
      plan_code: 'Plan code (optional)',
    },
  ],
  viewbill: [
    '7-8 View bill',
    {
      cn: 'Connection / consumer no',
      op: 'Operator id',
      cir: 'Circle id (optional)',
      ad1: 'Extra field ad1 (optional)',
    },
  ],
  ccbill: [
    'Credit card bill',
    { cn: 'Last 4 digits', mobile: 'Linked mobile', bank_code: 'Bank code (e.g. HDFC)' },
  ],
  pay: [
    '9-11 Payment',
    {
      cn: 'Connection no (credit card: last 4)',
      op: 'Operator id (credit card: 208)',
      cir: 'Circle id (optional)',
      amt: 'Amount',
      mobile: 'Customer mobile',
      name: 'Customer name',
      bank_code: 'Bank code (credit card only)',
      reqid: 'Request id (leave blank = new)',
    },
  ],
  status: ['12-14 Status', { txid: 'Transaction id (the reqid used in Payment)' }],
};

export function TestConsole({ onRun }: { onRun: () => unknown }) {
  // Must be a key of `mobikwikTestSteps`, because the form looks the entry up with a non-null
  // assertion. The chips keep to this by passing only keys of that table.
  const [kind, setKind] = useState('token');
  // One map for all kinds, keyed by field name. A `cn` typed for `validate` is therefore still
  // filled in after changing to `viewbill`, and typed values stay in the request after the kind
  // changes.
  const [values, setValues] = useState<Record<string, string>>({});
  const [force, setForce] = useState(false);
  const [pin, setPin] = useState('');
  const { err, ok, busy, run } = useAction();

  // `values` is spread first so that the fixed entries after it win if a field ever shares their
  // name. `force` goes out as '1' or blank, and the PIN goes along for every kind, although the
  // Run button insists on four characters only for `pay`.
  async function send() {
    // `finally` calls `onRun` after a failure too, since a failed call is just what one wants to
    // look up in the log. The rejection still passes through, so the success sentence below is not
    // reached.
    await callAdmin('mk_test', {
      ...values,
      kind,
      force: force ? '1' : '',
      t_pin: pin,
      _quiet: true,
    }).finally(onRun);
    return 'Success. The exact request and answer are in the log below.';
  }
  return (
    <Card
      title="UAT test console"
      note="Runs one call on the MobiKwik test host. The plain request, encrypted request and answer are kept in the log below for the UAT document."
    >
      <div className="grid grid-cols-1 gap-3">
        <Chips label="Call">
          {Object.entries(mobikwikTestSteps).map(([key, [button]]) => (
            <Chip key={key} selected={key === kind} onClick={() => setKind(key)}>
              {button}
            </Chip>
          ))}
        </Chips>
        <div className="grid grid-cols-1 gap-3 empty:hidden wide:grid-cols-3">
          {Object.entries(mobikwikTestSteps[kind]![1]).map(([name, label]) => (
            <TextField
              key={name}
              label={label}
              autoComplete="off"
              value={values[name] ?? ''}
              onChange={(text) => setValues({ ...values, [name]: text })}
            />
          ))}
          {kind === 'pay' && (
            <PinField
              label="Your PIN (a real test payment is sent)"
              value={pin}
              onChange={setPin}
              failure={err}
            />
          )}
        </div>
        {kind === 'token' && (
          <Checkbox
            label="Ask for a NEW token (limit 100 a day; the old one stops after 5 minutes)"
            checked={force}
            onChange={setForce}
          />
        )}
        <ErrorBox msg={err} />
        <SuccessBox msg={ok} />
        <Button
          kind="plain"
          busy={busy}
          disabled={kind === 'pay' && pin.length < 4}
          onClick={() => run(send)}
          className="justify-self-start"
        >
          Run
        </Button>
      </div>
    </Card>
  );
}
