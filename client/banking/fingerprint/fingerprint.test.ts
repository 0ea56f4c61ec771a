/*
 * Tests fingerprint reading without a device: first the parsing of a PID block, then the search
 * for device programs and a capture over a mocked fetch. The second test runs in the order list,
 * refuse, capture, and its last check reads the most recent fetch call, so no other request may
 * come between.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { CAPTURE_KEYS } from '../../../contract/banking.ts';
import { captureFingerprint, listFingerprintDevices } from './devices.ts';
import { captureOf } from './pid.ts';

/**
 * Deliberately uneven: one Param has value before name and the other after it, Data is wrapped in
 * line breaks, and type, iCount and the sysid Param are absent, so that the defaults are
 * exercised.
 */
const PID = `<PidData><Resp errCode="0" fCount="1" qScore="71"/><DeviceInfo dpId="A.B" rdsId="R" dc="d" mi="M" mc="c">
  <Param value="77" name="srno"/><Param name="ts" value="noon"/></DeviceInfo>
  <Skey ci="2028">KEY</Skey><Hmac>MAC</Hmac><Data>\n RIDGES\n</Data></PidData>`;

test('a PID block is read into the 25 fields, or its complaint is told', () => {
  const capture = captureOf(PID, '220010010006');
  // Both sides are sorted, so this compares the set of field names and not their order.
  assert.deepEqual(Object.keys(capture).sort(), CAPTURE_KEYS.toSorted());
  // The absent parts show up as 'X' for the data type, '0' for iCount and an empty place between
  // 77 and noon for sysid.
  const { ci, sessionKey, hmac, pidData, pidDataType, iCount, srno, sysid, ts, mc } = capture;
  assert.deepEqual(
    [ci, sessionKey, hmac, pidData, pidDataType, iCount, srno, sysid, ts, mc].join('|'),
    '2028|KEY|MAC|RIDGES|X|0|77||noon|c',
  );
  // Three levels of complaint: the device's own text when it gives one, else its code, else a
  // question mark when the answer holds no code.
  assert.throws(() => captureOf('<Resp errCode="720" errInfo="Not ready"/>', ''), /: Not ready$/);
  assert.throws(() => captureOf('<Resp errCode="720"/>', ''), /returned error 720\./);
  assert.throws(() => captureOf('<html>', ''), /returned error \?\./);
});

test('a computer lists each program once, and scans at the first that is ready', async (t) => {
  const answers: Record<string, string> = {
    'RDSERVICE http://127.0.0.1:11101/': '<RDService status="NOTREADY"/>',
    'RDSERVICE http://localhost:11101/': '<RDService status="NOTREADY"/>',
    'RDSERVICE http://localhost:11120/':
      '<RDService status="ready" info="Maker"><Interface path="@far.example/scan" id="CAPTURE"/></RDService>',
    'DEVICEINFO http://localhost:11120/rd/info': '<DeviceInfo mi="X1" rdsId="maker.l1"/>',
    'CAPTURE http://localhost:11120/@far.example/scan': PID,
  };
  // Whatever is not in the table is rejected like a closed port, which the search has to take as
  // no answer and not as a failure.
  const fetched = t.mock.method(globalThis, 'fetch', async (url: string, { method }: RequestInit) => {
    const answer = answers[`${method} ${url}`];
    return answer ? new Response(answer) : Promise.reject(new TypeError('Failed to fetch'));
  });
  const devices = await listFingerprintDevices();
  // The order follows the port numbers. The second device is ready although its status is in lower
  // case, and of level 1 because of rdsId.
  assert.deepEqual(
    devices.map(({ id, name, ready, l1 }) => [id, name, ready, l1]),
    [
      ['pc:http://127.0.0.1:11101', 'RD Service', false, false],
      ['pc:http://localhost:11120', 'Maker (X1)', true, true],
    ],
  );
  await assert.rejects(captureFingerprint('', '', devices[0]), /The selected device is "NOTREADY"/);
  // No device is passed, so the ports are searched again and the first ready one, at 11120, takes
  // the scan.
  assert.equal((await captureFingerprint('a+ b"\n/=', '')).pidData, 'RIDGES');
  // The space, the quote and the line break are dropped from wadh, so it can't break out of its
  // XML attribute.
  assert.match(
    String(fetched.mock.calls.at(-1)?.arguments[1]?.body),
    / wadh="a\+b\/=" posh="UNKNOWN" env="P" \/>/,
  );
});
