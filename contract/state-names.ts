import { all_states } from './states.ts';

/** States are spelt in many ways: "Orissa", "Tamil Nadu", "Daman & Diu". Equal keys mean the same state. */
const normalise_state_name = (name: string): string =>
  name
    .toLowerCase()
    .replaceAll('&', 'and')
    .replaceAll('orissa', 'odisha')
    .replaceAll('pondicherry', 'puducherry')
    .replace(/[^a-z]/g, '');

/** The id of the first state that the name means, or the empty text. One name may hold the other. */
export function state_id_of(name: string): string {
  const key = normalise_state_name(name);
  const means = (known: string) => key.includes(known) || known.includes(key);
  return (key && all_states().find((state) => means(normalise_state_name(state.name)))?.id) || '';
}
