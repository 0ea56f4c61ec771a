import { Eye, EyeOff } from 'lucide-react';
import { type ComponentProps, useState } from 'react';
import { IconButton } from './IconButton.tsx';
import { secretText } from './secret-text.ts';
import { TextField } from './TextField.tsx';

export function PasswordField(
  props: Omit<ComponentProps<typeof TextField>, 'type' | 'end' | 'autoComplete'>,
) {
  const [shown, setShown] = useState(false);
  return (
    <TextField
      {...props}
      {...secretText(!shown)}
      end={
        <IconButton
          icon={shown ? EyeOff : Eye}
          label={shown ? 'Hide password' : 'Show password'}
          onClick={() => setShown(!shown)}
          className="text-soft"
        />
      }
    />
  );
}
