/*
 * Small wording helpers for offline PAN: names for kinds, state choices sorted by label, and
 * tidying of a typed PAN.
 */
import type { PaamKind } from '../../../contract/pan-offline.ts';

export const kindWords = (kind: PaamKind) => (kind === 'csf' ? 'Correction' : 'New PAN');

export const stateOptions = (states: Record<string, string>) =>
  Object.entries(states)
    .map(([value, label]) => ({ value, label }))
    .sort((one, other) => one.label.localeCompare(other.label));

/**
 * Cleans before cutting, so separators do not use up the ten characters: "ab-c 12" becomes
 * "ABC12". The length and pattern are not checked.
 */
export const typedPan = (typed: string) =>
  typed
    .replace(/[^a-z\d]/gi, '')
    .toUpperCase()
    .slice(0, 10);
