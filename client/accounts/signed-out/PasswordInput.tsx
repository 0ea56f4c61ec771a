import { Eye, EyeOff, LockKeyhole } from 'lucide-react';
import { type ComponentProps, useState } from 'react';
import { IconButton } from '../../kit/IconButton.tsx';
import { AuthField } from './AuthField.tsx';

/** What a person does sign by sign. What the browser fills in arrives in one piece, or without saying how. */
const TYPED = /^(insertText|insertCompositionText|delete)/;

/**
 * What the browser has saved is not shown, nor what is left of it: whoever sits down at an open computer would read it. It
 * offers that for new passwords too.
 */
export function PasswordInput({
  help,
  ...field
}: Omit<ComponentProps<typeof AuthField>, 'icon' | 'type' | 'end'>) {
  const { value } = field;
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
      onInput={({ nativeEvent, currentTarget }) => {
        const { inputType } = nativeEvent as InputEvent;
        const isPasted = inputType === 'insertFromPaste';
        // A text message gives blanks and line breaks along. No saved password can be copied out of a field.
        if (isPasted) currentTarget.value = currentTarget.value.trim();
        const text = currentTarget.value;
        const isTyped = isPasted || (TYPED.test(inputType) && text.length <= value.length + 1);
        setSaved(text !== '' && (saved || !isTyped));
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
