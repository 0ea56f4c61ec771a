import type { ServiceKey } from '../../contract/services.ts';
import { callApi } from '../frame/api.ts';
import { useAuth } from '../frame/session.tsx';
import { useServiceSwitches } from '../frame/switches.ts';
import { useLoad } from '../kit/useLoad.ts';
import { setPastServices } from '../menu.ts';

/** The services that are switched off and of which this person has orders: their histories stay. */
export function usePastServices(): readonly ServiceKey[] {
  const { user } = useAuth();
  const switches = JSON.stringify(useServiceSwitches());
  const load = () => callApi<ServiceKey[]>('user', 'past_services', { _quiet: true });
  const { data } = useLoad(load, [switches], `past_services_${user?.username}`);
  const past = Array.isArray(data) ? data : [];
  setPastServices(past);
  return past;
}
