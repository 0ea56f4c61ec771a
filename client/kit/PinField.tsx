import { useEffect, useRef, useState } from 'react';
import { digits_of } from '../../contract/digits.ts';
import { COMMON_PIN } from '../../contract/refusals.ts';
import { useAuth } from '../frame/session.tsx';
import { NewPinForm } from './NewPinForm.tsx';
import { Sheet } from './Sheet.tsx';
import { TextField } from './TextField.tsx';

interface Props {
  label?: string;
  placeholder?: string;
  value: string;
  onChange: (pin: string) => void;
  /** What the form was told last. */
  failure: string;
}

/** And not about the PIN code of a town. */
const ABOUT_PIN = /\bPINs?\b(?! code)/i;

/** The administrator's own PIN, typed for every decision anew. After a wrong one the next digit begins another. */
export function PinField({ label = 'Your transaction PIN', placeholder, value, onChange, failure }: Props) {
  const field = useRef<HTMLInputElement>(null);
  const [renewing, setRenewing] = useState(false);
  // The office gives an employee his.
  const mayRenew = useAuth().user?.usertype !== 'staff';
  useEffect(() => {
    if (failure.startsWith('Wrong')) field.current?.select();
    if (failure === COMMON_PIN) setRenewing(true);
  }, [failure]);
  return (
    <div>
      <TextField
        ref={field}
        label={label}
        placeholder={placeholder}
        type="password"
        // With "off" the browser fills in the account's password.
        autoComplete="one-time-code"
        inputMode="numeric"
        maxLength={4}
        value={value}
        onChange={(typed) => onChange(digits_of(typed, 4))}
      />
      {mayRenew && ABOUT_PIN.test(failure) && (
        <button
          type="button"
          onClick={() => setRenewing(true)}
          className="reach mt-2 font-semibold text-brand text-dense hover:underline"
        >
          Choose a new PIN
        </button>
      )}
      {renewing && (
        <Sheet title="Choose a new PIN" onClose={() => setRenewing(false)}>
          <NewPinForm
            action="Save PIN"
            onChosen={(pin) => {
              onChange(pin);
              setRenewing(false);
            }}
          >
            {failure === COMMON_PIN && <p className="text-soft">{failure}</p>}
          </NewPinForm>
        </Sheet>
      )}
    </div>
  );
}
