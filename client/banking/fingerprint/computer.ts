// On a computer the device's program answers HTTP at one of a few local ports, with methods of its own.

import { timeLimit } from '../../frame/pause.ts';
import { type FingerprintDevice, tagWith, xmlAttrValue } from './pid.ts';

const HOSTS = ['127.0.0.1', 'localhost'];
const PORTS = Array.from({ length: 21 }, (_, at) => 11_100 + at);

type Method = 'RDSERVICE' | 'DEVICEINFO' | 'CAPTURE';

async function deviceServiceCall(method: Method, base: string, path: string, body?: string, timeout = 4_000) {
  const response = await fetch(base + path, {
    method,
    body,
    headers: body ? { 'Content-Type': 'text/xml; charset=UTF-8' } : {},
    signal: timeLimit(timeout),
    // A page from the internet reaches this computer only when it says that it means to.
    targetAddressSpace: 'loopback',
  } as RequestInit);
  return response.text();
}

const orEmpty = (answer: Promise<string>) => answer.catch(() => '');

async function deviceAt(base: string, service: string): Promise<FingerprintDevice> {
  // Without its slash a path could name another host, which would then get the fingerprint request.
  const pathOf = (id: string) =>
    xmlAttrValue(tagWith(service, 'Interface', 'id', id), 'path').replace(/^(?=[^/])/, '/');
  const about = await orEmpty(
    deviceServiceCall('DEVICEINFO', base, pathOf('DEVICEINFO') || '/rd/info', undefined, 2_500),
  );
  const [info, model] = [xmlAttrValue(service, 'info'), xmlAttrValue(about, 'mi')];
  const status = xmlAttrValue(service, 'status') || 'UNKNOWN';
  return {
    id: `pc:${base}`,
    name: `${info || 'RD Service'}${model && ` (${model})`}`,
    status,
    ready: status.toUpperCase() === 'READY',
    source: 'pc',
    base,
    capturePath: pathOf('CAPTURE') || '/rd/capture',
    l1: /L1/i.test(`${xmlAttrValue(about, 'rdsId')} ${info} ${model}`),
  };
}

/** Asks every port under both names at once. A program that answers to both is listed under the first. */
export async function probeDeviceServices(): Promise<FingerprintDevice[]> {
  const at = async (port: number) => {
    const bases = HOSTS.map((host) => `http://${host}:${port}`);
    const answers = await Promise.all(
      bases.map((base) => orEmpty(deviceServiceCall('RDSERVICE', base, '/', undefined, 1_500))),
    );
    const first = answers.findIndex((answer) => /RDService/i.test(answer));
    return first < 0 ? [] : [await deviceAt(bases[first]!, answers[first]!)];
  };
  return (await Promise.all(PORTS.map(at))).flat();
}

const HELP =
  'Check: 1) the device is plugged in and its RD Service program is running (system tray), 2) use Chrome or Edge on this computer, 3) if the browser asks to allow access to devices / local network on this site, press Allow (or open the lock icon next to the address, Site settings, allow Local network access), then try again.';

async function firstReady(): Promise<FingerprintDevice> {
  const devices = await probeDeviceServices();
  const ready = devices.find((device) => device.ready);
  if (ready) return ready;
  throw new Error(
    devices[0]
      ? `The fingerprint device program answered "${devices[0].status}". Unplug the device, plug it in again, wait a few seconds and try again.`
      : `The fingerprint device was not found on this computer. ${HELP}`,
  );
}

/** Gives the PID block. */
export async function captureAtComputer(options: string, chosen?: FingerprintDevice): Promise<string> {
  const { ready, status, base = '', capturePath = '/rd/capture' } = chosen ?? (await firstReady());
  if (!ready)
    throw new Error(
      `The selected device is "${status}". Plug it in again, wait a few seconds, press Find devices and try again.`,
    );
  return deviceServiceCall('CAPTURE', base, capturePath, options, 40_000).catch(() => {
    throw new Error(
      'The fingerprint was not captured in time. Please place the finger on the device and try again.',
    );
  });
}
