import { Eye, EyeOff, LockKeyhole } from 'lucide-react';
import { type ComponentProps, useState } from 'react';
import { IconButton } from '../../kit/IconButton.tsx';
import { AuthField } from './AuthField.tsx';

/**
 * What the browser has saved is not shown, nor what is left of it: whoever sits down at an open computer would read it.
 * It arrives in one piece, where a person types sign by sign.
 */
export function PasswordInput({
  help,
  ...field
}: Omit<ComponentProps<typeof AuthField>, 'icon' | 'type' | 'end'>) {
  const { value, onChange, autoComplete } = field;
  const [wantsToSee, setShown] = useState(false);
  const [saved, setSaved] = useState(false);
  const shown = wantsToSee && !saved;
  const [capsLock, setCapsLock] = useState(false);
  return (
    <AuthField
      required
      autoCapitalize="none"
      spellCheck={false}
      {...field}
      onChange={(text) => {
        if (text === '') setSaved(false);
        else if (autoComplete === 'current-password' && text.length > value.length + 1) setSaved(true);
        onChange(text);
      }}
      icon={LockKeyhole}
      type={shown ? 'text' : 'password'}
      help={capsLock ? 'Caps Lock is on' : help}
      onKeyUp={(event) => setCapsLock(event.getModifierState('CapsLock'))}
      onBlur={() => setCapsLock(false)}
      end={
        !saved && (
          <IconButton
            icon={shown ? EyeOff : Eye}
            label={shown ? 'Hide password' : 'Show password'}
            tabIndex={-1}
            onClick={() => setShown(!shown)}
            className="text-soft"
          />
        )
      }
    />
  );
}
