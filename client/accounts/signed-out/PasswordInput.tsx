/*
 * Puts an eye button and a Caps Lock hint on top of AuthField, and trims the field's value after a
 * paste.
 */
import { Eye, EyeOff, LockKeyhole } from 'lucide-react';
import { type ComponentProps, useState } from 'react';
import { IconButton } from '../../kit/IconButton.tsx';
import { AuthField } from './AuthField.tsx';

/**
 * Props set after `...field` win: an onInput, onKeyUp or onBlur of the caller's would be replaced.
 * Those before it, such as `required`, he can override.
 */
export function PasswordInput({
  help,
  ...field
}: Omit<ComponentProps<typeof AuthField>, 'icon' | 'type' | 'end'>) {
  const [shown, setShown] = useState(false);
  // Learned from the release of a key, so the hint comes after the first one typed; it takes the
  // place of `help` until then cleared.
  const [capsLock, setCapsLock] = useState(false);
  return (
    <AuthField
      required
      autoCapitalize="none"
      spellCheck={false}
      {...field}
      onInput={({ nativeEvent, currentTarget }) => {
        // A password copied out of a text message brings blanks along.
        if ((nativeEvent as InputEvent).inputType === 'insertFromPaste')
          currentTarget.value = currentTarget.value.trim();
      }}
      icon={LockKeyhole}
      type={shown ? 'text' : 'password'}
      help={capsLock ? 'Caps Lock is on' : help}
      onKeyUp={(event) => setCapsLock(event.getModifierState('CapsLock'))}
      onBlur={() => setCapsLock(false)}
      end={
        <IconButton
          icon={shown ? EyeOff : Eye}
          label={shown ? 'Hide password' : 'Show password'}
          tabIndex={-1}
          onClick={() => setShown(!shown)}
          className="text-soft"
        />
      }
    />
  );
}
