import { state_id_of } from '../../../contract/indian-states.ts';
import { type Place, place_in } from '../../../contract/places.ts';
import { callApi } from '../../frame/api.ts';
import { clientSettings } from '../../frame/settings.ts';

/** With the state as the form knows it; empty when its name means none of ours. */
export type KnownPlace = Place & { stateId: string };

type Answer = { found: false } | ({ found: true } & Place);

const DIRECTORY_WITHIN = 5_000;

const withState = (place: Place | null): KnownPlace | null =>
  place && { ...place, stateId: state_id_of(place.state) };

async function askService(pin_code: string): Promise<KnownPlace | null> {
  const answer = await callApi<Answer>('auth', 'pin_info', { pin_code, _quiet: true });
  return answer.found ? withState(answer) : null;
}

/** Asks the directory itself, and our service where the directory cannot be reached from here. Null: nobody knows it. */
export async function lookUpPinCode(pinCode: string, left: AbortSignal): Promise<KnownPlace | null> {
  const request = new AbortController();
  const stop = () => request.abort();
  left.addEventListener('abort', stop);
  const timer = setTimeout(stop, DIRECTORY_WITHIN);
  try {
    const response = await fetch(`${clientSettings().pin_codes}/${pinCode}`, { signal: request.signal });
    return withState(place_in(await response.json()));
  } catch {
    return left.aborted ? null : askService(pinCode);
  } finally {
    clearTimeout(timer);
    left.removeEventListener('abort', stop);
  }
}
