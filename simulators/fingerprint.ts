// A registered fingerprint device on this computer. Node's HTTP server refuses its methods, so it speaks on a bare socket.

import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { type AddressInfo, createServer, type Server, type Socket } from 'node:net';
import type { Simulator } from './company.ts';
import { json } from './visit.ts';
import type { World } from './world.ts';

const PORTS = { first: 11_100, last: 11_120 };

const SERVICE = `<?xml version="1.0"?><RDService status="READY" info="Simulated RD Service">
<Interface id="DEVICEINFO" path="/rd/info"/><Interface id="CAPTURE" path="/rd/capture"/></RDService>`;

const DEVICE = `<DeviceInfo dpId="DEMO.RD" rdsId="DEMO.L1.001" rdsVer="1.0.0" dc="5f0c1f52-demo" mi="DEMO110" mc="REVNTw==">
<additional_info><Param name="srno" value="1234567"/><Param name="sysid" value="DEMO0001"/>
<Param name="ts" value="2026-01-05T15:04:05+05:30"/></additional_info></DeviceInfo>`;

const noise = (size: number) => randomBytes(size).toString('base64');

const failure = (code: number, words: string) =>
  `<PidData><Resp errCode="${code}" errInfo="${words}"/></PidData>`;

const capture = () => `<?xml version="1.0"?><PidData>
<Resp errCode="0" errInfo="Success" fCount="1" fType="2" nmPoints="38" qScore="82"/>${DEVICE}
<Skey ci="20280813">${noise(256)}</Skey><Hmac>${noise(48)}</Hmac><Data type="X">${noise(900)}</Data></PidData>`;

function reply(socket: Socket, body: string, status = '200 OK'): void {
  const head = [
    `HTTP/1.1 ${status}`,
    'Access-Control-Allow-Origin: *',
    'Access-Control-Allow-Methods: RDSERVICE, DEVICEINFO, CAPTURE',
    'Access-Control-Allow-Headers: Content-Type',
    'Access-Control-Allow-Private-Network: true',
    'Content-Type: text/xml',
    `Content-Length: ${Buffer.byteLength(body)}`,
    'Connection: close',
  ];
  socket.end(`${head.join('\r\n')}\r\n\r\n${body}`);
}

async function scan(world: World, socket: Socket, options: string): Promise<void> {
  world.calls.add({
    provider: 'fingerprint',
    method: 'CAPTURE',
    url: '/rd/capture',
    body: options,
    at: new Date().toISOString(),
  });
  const choice = world.take_choice('fingerprint');
  if (choice === 'late') await world.pause(3);
  if (choice === 'cut-off') socket.destroy();
  else if (choice === 'html') reply(socket, '<h1>Internal error</h1>', '500 Internal Server Error');
  else if (choice === 'rubbish') reply(socket, noise(60));
  else if (choice === 'refused') reply(socket, failure(720, 'Device not ready'));
  else if (choice !== 'silent')
    reply(socket, /<PidOptions .*<Opts /.test(options) ? capture() : failure(100, 'Invalid PidOptions'));
}

const PLAIN_ANSWERS = new Map([
  ['OPTIONS', ''],
  ['RDSERVICE', SERVICE],
  ['DEVICEINFO', DEVICE],
]);

function serve(world: World, socket: Socket): void {
  let received = '';
  socket.setEncoding('latin1').on('data', function read(part: string) {
    received += part;
    const [head = '', body] = received.split('\r\n\r\n');
    if (body === undefined || body.length < Number(/content-length: *(\d+)/i.exec(head)?.[1] ?? 0)) return;
    socket.off('data', read);
    const [method = ''] = head.split(' ');
    const plain = PLAIN_ANSWERS.get(method);
    if (method === 'CAPTURE') void scan(world, socket, body);
    else reply(socket, plain ?? '', plain === undefined ? '405 Method Not Allowed' : undefined);
  });
}

async function listen_at_first_free(server: Server): Promise<void> {
  for (let port = PORTS.first; port <= PORTS.last && !server.listening; port++)
    await once(server.listen(port, '127.0.0.1'), 'listening').catch(() => {});
}

export const fingerprint: Simulator = async (world) => {
  const sockets = new Set<Socket>();
  const server = createServer((socket) => {
    sockets.add(socket);
    socket.on('close', () => sockets.delete(socket)).on('error', () => {});
    serve(world, socket);
  });
  if (world.devices) await listen_at_first_free(server);
  const port = (server.address() as AddressInfo | null)?.port;
  return {
    name: 'fingerprint',
    label: 'Fingerprint device',
    guide: [
      ['“is refused” under “What happens next”', 'fails the scan with error 720'],
      ['otherwise', 'every finger is read'],
    ],
    controls: { 'GET /fingerprint': () => json({ port: port ?? null }) },
    panel: () =>
      `<p class="text">${port ? `Ready at 127.0.0.1:${port}. Every finger fits.` : 'Not connected.'}</p>`,
    stop() {
      server.close();
      for (const socket of sockets) socket.destroy();
    },
  };
};
