import type { ServiceSwitches } from '../../contract/services.ts';

/** What a demo home sells: the services that can be used from end to end. */
export const DEMO_SERVICES: ServiceSwitches = {
  mobile: true,
  dth: true,
  googleplay: true,
  bills: false,
  findpan: false,
  tokens: false,
  insurance: false,
  nsdl: false,
  utipan: false,
  epan: false,
  upi_qr: false,
  bankacc: false,
  utiagent: false,
  upiatm: false,
  panapi: false,
  giftcards: false,
};
