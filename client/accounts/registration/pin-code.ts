import { state_id_of } from '../../../contract/states.ts';
import { callApi } from '../../frame/api.ts';
import { clientSettings } from '../../frame/settings.ts';

export interface Place {
  state: string;
  /** Empty when the name means none of the states that we know. */
  stateId: string;
  district: string;
  block: string;
  /** The post offices there. */
  areas: string[];
}

type Office = Record<'Name' | 'State' | 'District' | 'Block', string | null>;
type Answer = { found: false } | ({ found: true; state_id: string } & Omit<Place, 'stateId'>);

const DIRECTORY_WITHIN = 5_000;

function placeOf(answer: unknown): Place | null {
  const offices = (answer as { PostOffice?: Office[] | null }[] | null)?.[0]?.PostOffice;
  const first = offices?.[0];
  if (!offices || !first) return null;
  const state = first.State ?? '';
  const block = first.Block ?? '';
  return {
    state,
    stateId: state_id_of(state),
    district: first.District ?? '',
    block: block.toUpperCase() === 'NA' ? '' : block,
    areas: [...new Set(offices.flatMap(({ Name }) => Name || []))].slice(0, 30),
  };
}

async function askService(pin_code: string): Promise<Place | null> {
  const answer = await callApi<Answer>('auth', 'pin_info', { pin_code, _quiet: true });
  if (!answer.found) return null;
  const { state, state_id, district, block, areas } = answer;
  return { state, stateId: state_id || state_id_of(state), district, block, areas };
}

/** Asks the directory itself, and our service where the directory cannot be reached from here. Null: nobody knows it. */
export async function lookUpPinCode(pinCode: string, left: AbortSignal): Promise<Place | null> {
  const request = new AbortController();
  const stop = () => request.abort();
  left.addEventListener('abort', stop);
  const timer = setTimeout(stop, DIRECTORY_WITHIN);
  try {
    const response = await fetch(`${clientSettings().pin_codes}/${pinCode}`, { signal: request.signal });
    return placeOf(await response.json());
  } catch {
    return left.aborted ? null : askService(pinCode);
  } finally {
    clearTimeout(timer);
    left.removeEventListener('abort', stop);
  }
}
