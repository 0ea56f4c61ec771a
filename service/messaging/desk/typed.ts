import { characters } from '../../../contract/messages.ts';
import { raw_param } from '../../frame/input.ts';

/** A text with all its signs, "<" and ">" too; empty when it is longer than allowed. */
export function typed_text(key: string, longest: number): string {
  const text = raw_param(key).trim();
  return characters(text) > longest ? '' : text;
}
