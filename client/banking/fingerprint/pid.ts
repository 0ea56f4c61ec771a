// What a registered fingerprint device is asked, and how its answer is read. Both are XML of UIDAI's standard.

import type { Capture } from '../../../contract/banking.ts';

/** One way to take a fingerprint: a device's program on this computer, or its app on this phone. */
export interface FingerprintDevice {
  id: string;
  name: string;
  /** The program's own word. */
  status: string;
  ready: boolean;
  source: 'pc' | 'app';
  base?: string;
  capturePath?: string;
  pkg?: string;
  /** A device of level 1. */
  l1?: boolean;
}

/** The first attribute of that name. Makers differ too much for a strict reader. */
export const xmlAttrValue = (text: string, name: string): string =>
  new RegExp(`(?:^|[^A-Za-z])${name}="([^"]*)"`).exec(text)?.[1] ?? '';

const tagsOf = (xml: string, element: string) =>
  xml.match(new RegExp(`<${element}(?=[\\s/>])[^>]*>`, 'g')) ?? [];

/** The opening tag of the element that has this attribute's value. */
export const tagWith = (xml: string, element: string, attribute: string, value: string): string =>
  tagsOf(xml, element).find((tag) => xmlAttrValue(tag, attribute) === value) ?? '';

const contentOf = (xml: string, element: string) =>
  new RegExp(`<${element}(?:\\s[^>]*)?>([^<]*)<`).exec(xml)?.[1]?.trim() ?? '';

export const pidOptions = (wadh: string): string =>
  '<?xml version="1.0"?><PidOptions ver="1.0"><Opts fCount="1" fType="2" iCount="0" pCount="0" format="0" pidVer="2.0" ' +
  `timeout="20000" wadh="${wadh.replace(/[^A-Za-z0-9+/=]/g, '')}" posh="UNKNOWN" env="P" /></PidOptions>`;

const ATTRIBUTES =
  'dc dpId mc mi rdsId rdsVer errCode errInfo fCount fType iType pType qScore nmPoints'.split(' ');

/** A PID block in the fields that the service takes. Fails with the device's complaint. */
export function captureOf(pid: string, aadhaar: string): Capture {
  const attribute = (name: string) => xmlAttrValue(pid, name);
  const code = attribute('errCode');
  if (code !== '0')
    throw new Error(attribute('errInfo') || `The device returned error ${code || '?'}. Please try again.`);
  const param = (name: string) => xmlAttrValue(tagWith(pid, 'Param', 'name', name), 'value');
  return {
    ...(Object.fromEntries(ATTRIBUTES.map((name) => [name, attribute(name)])) as Capture),
    aadhaar_number: aadhaar,
    ci: xmlAttrValue(tagsOf(pid, 'Skey')[0] ?? '', 'ci'),
    sessionKey: contentOf(pid, 'Skey'),
    hmac: contentOf(pid, 'Hmac'),
    pidDataType: xmlAttrValue(tagsOf(pid, 'Data')[0] ?? '', 'type') || 'X',
    pidData: contentOf(pid, 'Data'),
    iCount: attribute('iCount') || '0',
    pCount: attribute('pCount') || '0',
    srno: param('srno'),
    sysid: param('sysid'),
    ts: param('ts'),
  };
}
