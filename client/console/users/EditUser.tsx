import { type FormEvent, useState } from 'react';
import { call_first } from '../../../contract/account.ts';
import { Button } from '../../kit/Button.tsx';
import { ErrorBox, WarningBox } from '../../kit/MessageBox.tsx';
import { MobileField } from '../../kit/MobileField.tsx';
import { OpensAccount } from '../../kit/OpensAccount.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { SheetActions } from '../../kit/SheetActions.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { typedDecimal } from '../../kit/typed-decimal.ts';
import { useAction } from '../../kit/useAction.ts';
import { useUnsaved } from '../../kit/useUnsaved.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { SamePapers } from '../kyc/SamePapers.tsx';
import { TYPE_CHOICES } from './accounts.ts';
import { type ChangeProps, serversStop } from './changes.ts';
import { usePlanNames } from './usePlanNames.ts';

const FIELDS = ['mobile_no', 'email_id', 'plan_name', 'usertype', 'p_nsdl', 'e_pan_rate'] as const;
type Field = (typeof FIELDS)[number];

export function EditUser({ account, onClose, onDone }: ChangeProps) {
  const [edits, setEdits] = useState<Partial<Record<Field, string>>>({});
  // What is not touched here stays as others have it.
  const values = Object.fromEntries(
    FIELDS.map((key) => [key, edits[key] ?? String(account[key] ?? '')]),
  ) as Record<Field, string>;
  const plans = usePlanNames();
  const { err, busy, run } = useAction();

  const isNew = (key: Field) => values[key] !== String(account[key] ?? '');
  const newNumber = isNew('mobile_no');
  const moves = newNumber || isNew('email_id');
  const mayClose = useUnsaved(FIELDS.some(isNew));
  const close = () => !busy && mayClose() && onClose();
  const [pin, setPin] = useState('');

  const bind = (key: Field) => ({
    value: values[key],
    onChange: (value: string) => setEdits({ ...edits, [key]: value }),
  });
  const price = (key: Field) => ({
    ...bind(key),
    inputMode: 'decimal' as const,
    onChange: (value: string) => setEdits({ ...edits, [key]: typedDecimal(value) }),
  });

  const save = (event: FormEvent) => {
    event.preventDefault();
    run(async () => {
      await callAdmin('user_update', { id: account.id, ...edits, t_pin: pin, _quiet: true });
      onDone('Saved.');
    });
  };

  // A doubt about it names all that he must call.
  const before = account.number_doubt ? '' : account.mobile_no;
  return (
    <Sheet onClose={close} title="Edit" note={`@${account.username}`} broad>
      <form onSubmit={save} className="grid grid-cols-1 gap-4 wide:grid-cols-2">
        {account.number_doubt && (
          <div className="whitespace-pre-line wide:col-span-2">
            <WarningBox>{account.number_doubt}</WarningBox>
          </div>
        )}
        <MobileField label="Mobile" hint="Empty it if it is somebody else’s now." {...bind('mobile_no')} />
        <TextField
          label="Email"
          type="email"
          hint="Codes to sign in come here too, once he has confirmed it. After a stolen phone change both."
          {...bind('email_id')}
        />
        <SelectField
          label="Plan"
          placeholder="-"
          options={plans.including(values.plan_name)}
          hint="Prices and commissions of the next orders follow it."
          error={plans.error}
          {...bind('plan_name')}
        />
        <SelectField
          label="Type"
          options={TYPE_CHOICES}
          hint={
            isNew('usertype') &&
            'With a higher type he may be signed out, since his leader may know his password. Make sure that the mobile is his own.'
          }
          {...bind('usertype')}
        />
        <TextField
          label="NSDL PAN price for this user"
          hint="His plan sets all other prices."
          className="wide:col-span-2"
          {...price('p_nsdl')}
        />
        <TextField
          label="PAN 2.0 e-PAN price for this user (0 = price of his plan, minimum 70)"
          className="wide:col-span-2"
          {...price('e_pan_rate')}
        />
        {newNumber && (
          <div className="grid gap-2 wide:col-span-2">
            {values.mobile_no === '' ? (
              <WarningBox>
                No number: whoever has it now can register with it. The owner is signed out everywhere, and{' '}
                {values.email_id
                  ? 'signs in by a code to his email until you give him a new number.'
                  : 'cannot sign in until you give him a new number, for he has no email either.'}
                {before && ` ${call_first(before)}.`}
              </WarningBox>
            ) : (
              <>
                <OpensAccount mobile={values.mobile_no} before={before} />
                <WhoseAccount account={account} />
              </>
            )}
          </div>
        )}
        {moves && (
          <PinField
            label={`Your transaction PIN, since this changes who can open the account.${newNumber ? serversStop(account) : ''}`}
            value={pin}
            onChange={setPin}
            failure={err}
          />
        )}
        <div className="wide:col-span-2">
          <ErrorBox msg={err} />
        </div>
        <SheetActions busy={busy} onClose={close} className="wide:col-span-2">
          <Button type="submit" busy={busy} disabled={moves && pin.length !== 4}>
            Save changes
          </Button>
        </SheetActions>
      </form>
    </Sheet>
  );
}

/** One reason to doubt the caller is read; two are not. */
function WhoseAccount({ account }: Pick<ChangeProps, 'account'>) {
  if (account.papers_also_at) return <SamePapers {...account} />;
  return (
    account.kyc_status !== 'Completed' && (
      <WarningBox>
        Nobody has shown the papers of this account yet, and somebody else may have typed them. If the caller
        did not open it himself, let him register a new one with his number.
      </WarningBox>
    )
  );
}
