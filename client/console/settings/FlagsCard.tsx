/*
 * Draws a select for each stored service or gateway flag, and a text field for the one setting
 * that holds a code. Values and typing go through the shared edits object, so nothing is sent from
 * here: the owner of the edits saves them. The keyless list only adds a warning to the hint of a
 * flag and does not lock its field.
 */
import { useId } from 'react';
import { GATEWAY_CODES, type GATEWAY_SWITCHES } from '../../../contract/sites.ts';
import { Card } from '../../kit/Card.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import type { Edits } from './useEdits.ts';

const FOR_THE_APP = 'Only told to the app. Sales stop under "Services on/off".';

/**
 * Typed over GATEWAY_SWITCHES, so a switch added there does not compile until it has a hint here.
 */
const HINTS: Record<(typeof GATEWAY_SWITCHES)[number], string> = {
  addmoney_active: 'Unless it is Active, nobody can add money.',
  razorpay_active: 'The method "Razorpay".',
  upigateway_active: 'The method "UPI QR".',
  payu_active: 'The method "PayU".',
  smartupi_active: 'The method "Smart UPI".',
  phonepe_active: 'The method "PhonePe".',
  tez_active: 'The method "UPI Apps".',
  recharge_active: FOR_THE_APP,
  nsdl_active: FOR_THE_APP,
  uti_active: FOR_THE_APP,
};

const NO_KEYS = 'Its keys are not all on the server, so nobody can pay with it.';

export function FlagsCard({ edits, keyless }: { edits: Edits; keyless: string[] }) {
  // Joins the text field to the datalist at the foot of the card; useId keeps the id unique on the
  // page.
  const codes = useId();
  // The gateway code is no on/off flag, so it is taken out before the rest become selects. A
  // stored value other than the usual two stays selectable: "Paused" gives Active, Inactive,
  // Paused, while "Active" gives just two options, as the Set drops the repeat. An empty one is
  // filtered out and shows "not set".
  const { mobile_add_gateway, ...switches } = edits.stored;
  return (
    <Card
      title="Services & gateways"
      aria-label="Services & gateways"
      note="Provider keys and secrets are never shown or changed here."
    >
      <div className="grid grid-cols-1 gap-3 wide:grid-cols-3">
        {Object.entries(switches).map(([flag, stored]) => (
          <SelectField
            key={flag}
            label={flag.replaceAll('_', ' ')}
            className="[&>label]:first-letter:uppercase"
            options={[...new Set(['Active', 'Inactive', stored].filter(Boolean))]}
            {...(!stored && { placeholder: 'not set' })}
            hint={[HINTS[flag as keyof typeof HINTS], keyless.includes(flag) && NO_KEYS]
              .filter(Boolean)
              .join(' ')}
            {...edits.field(flag)}
          />
        ))}
        {mobile_add_gateway !== undefined && (
          <TextField
            label="App add-money gateway (code)"
            className="wide:col-span-2"
            placeholder="not set"
            list={codes}
            autoComplete="off"
            autoCapitalize="none"
            hint="It alone chooses the methods until one of the switches from Razorpay to PhonePe is saved. From then on only the Active ones are offered."
            {...edits.field('mobile_add_gateway')}
          />
        )}
      </div>
      <datalist id={codes}>
        {GATEWAY_CODES.map((code) => (
          <option key={code} value={code} />
        ))}
      </datalist>
    </Card>
  );
}
