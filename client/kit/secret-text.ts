import type { CSSProperties, InputHTMLAttributes } from 'react';

/**
 * For a secret that somebody has to know. Into a field of the type "password" the browser fills the one it has saved, also
 * for whoever has found the open screen, and the user name into the field before it. So this is a text that its style
 * hides.
 */
export const secretText = (hidden = true) =>
  ({
    type: hidden && !CSS.supports('-webkit-text-security', 'disc') ? 'password' : 'text',
    style: hidden ? ({ WebkitTextSecurity: 'disc' } as CSSProperties) : {},
    autoComplete: 'off',
    autoCapitalize: 'none',
    autoCorrect: 'off',
    spellCheck: false,
  }) satisfies InputHTMLAttributes<HTMLInputElement>;
