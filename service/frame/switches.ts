import { SERVICE_KEYS, SERVICES, type ServiceKey, type ServiceSwitches } from '../../contract/services.ts';
import { change_settings, read_settings, save_failed } from './data-files.ts';
import { ApiException } from './errors.ts';
import { is_filled } from './json.ts';
import { per_request } from './request.ts';

/** "0" is off: older releases stored texts. */
const with_defaults = (stored: Record<string, unknown>): ServiceSwitches =>
  Object.fromEntries(
    SERVICE_KEYS.map((key) => [key, key in stored ? is_filled(stored[key]) : SERVICES[key].on]),
  ) as ServiceSwitches;

export const services = (): ServiceSwitches =>
  per_request('services', () => with_defaults(read_settings('services.json')));

export const service_on = (key: string): boolean => (services() as Record<string, boolean>)[key] ?? true;

/** At the top of every action that sells, quotes or starts a service; history stays open. */
export function require_service(key: string): void {
  if (service_on(key)) return;
  throw new ApiException(`${SERVICES[key as ServiceKey].label} is switched off for now.`, 'SERVICE_OFF', 503);
}

/** Changes the given switches and leaves the others as they are in the file now. */
export async function services_store(changes: Partial<ServiceSwitches>): Promise<void> {
  const change = (stored: Record<string, unknown>) => with_defaults({ ...stored, ...changes });
  const failed = save_failed('Could not save the service switches.');
  await change_settings('services.json', change).catch(failed);
}
