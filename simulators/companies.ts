import type { Simulator } from './company.ts';
import { mplan } from './dth.ts';
import { inspay } from './inspay/company.ts';
import { nsdl_status } from './nsdl-status.ts';
import { pin_code_directory } from './pin-codes.ts';
import { planapi } from './plans.ts';
import { pns_chat } from './pns-chat.ts';
import { push_service } from './push.ts';
import { recharge_providers } from './recharge/providers.ts';
import { rechpay } from './rechpay/company.ts';
import { religare } from './religare.ts';
import { sms_gateway } from './sms.ts';

/** Everybody in the outside world, in the order of the alphabet. */
export const SIMULATORS: Simulator[] = [
  inspay,
  () => ({ name: 'mail', label: 'Mail server' }),
  () => ({ name: 'mplan', label: 'mplan', answer: mplan }),
  nsdl_status,
  () => ({ name: 'pincode', label: 'PIN-code directory', answer: pin_code_directory }),
  () => ({ name: 'planapi', label: 'PlanAPI', answer: planapi }),
  (world) => ({ name: 'pns', label: 'PNS Chat', answer: (visit) => pns_chat(visit, world) }),
  (world) => ({ name: 'push', label: 'Push service', answer: (visit) => push_service(visit, world) }),
  recharge_providers,
  rechpay,
  religare,
  (world) => ({ name: 'sms', label: 'SMS gateway', answer: (visit) => sms_gateway(visit, world) }),
];
