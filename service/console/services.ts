/*
 * Lists the service switches for the console and changes one of them at a time. Reading joins each
 * stored on or off with the fixed description of its service; saving writes the one switch and
 * then logs it.
 */
import { SERVICES, type ServiceKey, type ServiceSwitch } from '../../contract/services.ts';
import { acting } from '../frame/acting.ts';
import { admin_log } from '../frame/admin-log.ts';
import { found, out } from '../frame/answer.ts';
import { param } from '../frame/input.ts';
import { services, services_store } from '../frame/switches.ts';

export const services_get = () =>
  found(
    (Object.entries(services()) as [ServiceKey, boolean][]).map(
      ([key, on]): ServiceSwitch => ({ ...SERVICES[key], key, on }),
    ),
  );

/** Switches one service; the others stay as they are. */
export async function services_save() {
  const key = param('key');
  // An inherited name such as 'constructor' is no service, though `in` would find it.
  if (Object.hasOwn(SERVICES, key)) {
    const on = param('on') === '1';
    await services_store({ [key]: on });
    await admin_log(await acting(), 'services_save', key, { on });
  }
  return out(true, 'Saved.');
}
