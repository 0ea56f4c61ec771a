/*
 * A TextField preset for typing a domain; the caller's props come last and so override the
 * presets.
 */
import type { ComponentProps } from 'react';
import { TextField } from '../../kit/TextField.tsx';

export const DomainField = (field: Omit<ComponentProps<typeof TextField>, 'label'>) => (
  <TextField
    label="Domain (e.g. pay.example.in)"
    inputMode="url"
    autoCapitalize="none"
    autoComplete="off"
    spellCheck={false}
    {...field}
  />
);
