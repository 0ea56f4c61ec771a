import { useState } from 'react';
import { useAction } from '../kit/useAction.ts';
import { callAdmin } from '../shell/callAdmin.ts';

/** A form of settings with the administrator's PIN in it, which is typed anew for every save. */
export function usePinSave() {
  const [pin, setPin] = useState('');
  const action = useAction();
  return {
    ...action,
    hasPin: pin.length === 4,
    /** For a `PinField`. */
    field: { value: pin, onChange: setPin, failure: action.err },
    /** `after` gets the results. A text that it gives is shown as the success. */
    save: <Results>(name: string, fields: object, after: (results: Results) => unknown) =>
      action.run(async () => {
        const results = await callAdmin<Results>(name, { ...fields, t_pin: pin, _quiet: true });
        setPin('');
        return after(results);
      }),
  };
}
