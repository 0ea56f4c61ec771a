import type { ComponentProps } from 'react';
import { Link } from 'react-router';
import { useAuth } from '../frame/session.tsx';
import { PasswordField } from './PasswordField.tsx';

/** Asks who sits there. Many know their password from the browser alone, which fills in nothing here. */
export function OwnPasswordField(field: Omit<ComponentProps<typeof PasswordField>, 'hint'>) {
  const { user } = useAuth();
  return (
    <PasswordField
      {...field}
      hint={
        <>
          Don't know it?{' '}
          <Link
            to="/forgot"
            state={{ username: user?.username }}
            className="reach font-semibold text-brand hover:underline"
          >
            Choose a new one
          </Link>
        </>
      }
    />
  );
}
