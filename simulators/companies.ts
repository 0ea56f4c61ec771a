import { bill_information } from './bills/information.ts';
import { mobikwik } from './bills/mobikwik.ts';
import { tezexchange } from './bills/tezexchange.ts';
import type { Simulator } from './company.ts';
import { mplan } from './dth.ts';
import { fingerprint } from './fingerprint.ts';
import { payu } from './gateways/payu.ts';
import { phonepe } from './gateways/phonepe.ts';
import { razorpay } from './gateways/razorpay.ts';
import { smartupi } from './gateways/smartupi.ts';
import { tez } from './gateways/tez.ts';
import { upigateway } from './gateways/upigateway.ts';
import { hubble } from './hubble/company.ts';
import { imb } from './imb/company.ts';
import { inspay } from './inspay/company.ts';
import { kyc } from './kyc.ts';
import { nsdl_status } from './nsdl-status.ts';
import { paam } from './paam.ts';
import { panmitra } from './panmitra.ts';
import { partner } from './partner.ts';
import { pay2new } from './pay2new/pay2new.ts';
import { pin_code_directory } from './pin-codes.ts';
import { planapi } from './plans.ts';
import { pns_chat } from './pns-chat.ts';
import { push_service } from './push.ts';
import { recharge_providers } from './recharge/providers.ts';
import { rechpay } from './rechpay/company.ts';
import { religare } from './religare.ts';
import { affiliate_networks } from './shop/networks.ts';
import { sms_gateway } from './sms.ts';

/** Everybody in the outside world. */
export const SIMULATORS: Simulator[] = [
  affiliate_networks,
  fingerprint,
  hubble,
  imb,
  inspay,
  bill_information,
  kyc,
  () => ({ name: 'mail', label: 'Mail server', guide: [['An address with 91 before the @', 'is refused']] }),
  mobikwik,
  () => ({ name: 'mplan', label: 'mplan', answer: mplan }),
  nsdl_status,
  panmitra,
  partner,
  pay2new,
  payu,
  phonepe,
  paam,
  () => ({ name: 'pincode', label: 'PIN-code directory', answer: pin_code_directory }),
  () => ({ name: 'planapi', label: 'PlanAPI', answer: planapi }),
  (world) => ({
    name: 'pns',
    label: 'PNS Chat',
    serves: 'Text messages',
    answer: (visit) => pns_chat(visit, world),
    guide: [['A key that ends in 91', 'is refused']],
  }),
  (world) => ({
    name: 'push',
    label: 'Push service',
    answer: (visit) => push_service(visit, world),
    guide: [['A key that ends in 91', 'is refused']],
  }),
  razorpay,
  recharge_providers,
  rechpay,
  religare,
  smartupi,
  (world) => ({
    name: 'sms',
    label: 'SMS gateway',
    serves: 'Text messages',
    answer: (visit) => sms_gateway(visit, world),
    guide: [['“is refused” under “What happens next”', 'leaves the text to the next channel']],
  }),
  tez,
  upigateway,
  tezexchange,
];
