import { all_states } from '../../../contract/indian-states.ts';

/** The official forms write them in capitals. */
const readable = (name: string) =>
  name.toLowerCase().replace(/\b(?!and\b)[a-z]/g, (letter) => letter.toUpperCase());

export const STATE_CHOICES = all_states().map(({ id, name }) => ({ value: id, label: readable(name) }));
