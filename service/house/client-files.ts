import { readFile, stat } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, gzip } from 'node:zlib';
import files from '@fastify/static';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { home_folder, media_folder } from '../frame/config.ts';
import { app_page, has_android_app } from './app-page.ts';

const CLIENT = join(import.meta.dirname, '../../dist/client');

const NEVER_KEPT = 'no-store';
const CACHING: Array<[path: RegExp, header: string]> = [
  [/\/assets-spa\//, 'public, max-age=31536000, immutable'],
  [/\/(sw\.js|version\.json|offline\.html)(\.\w+)?$/, NEVER_KEPT],
  [/./, 'public, max-age=86400'],
];

/** The client's files, the public pictures and the phone app: everything that is not under /portal_api/. */
export async function serve_client(server: FastifyInstance): Promise<void> {
  await server.register(files, {
    root: CLIENT,
    serve: false,
    preCompressed: true,
    cacheControl: false,
    suppressWarning: true,
    // As it was built, the app page has neither policy nor settings. Other spellings of its name find nothing.
    allowedPath: (path) => !/(^|\/)index\.html$/.test(path),
    setHeaders: (reply, path) => {
      reply.header('Cache-Control', CACHING.find(([known]) => known.test(path))![1]);
    },
  });
  server.get('/*', async (request, reply) => {
    const path = (request.params as { '*': string })['*'];
    return extname(path) && path !== 'index.html' ? reply.sendFile(path) : send_page(request, reply);
  });

  const folders = {
    '/media/': media_folder(),
    '/portal_api/media/': media_folder(),
    '/download/': join(home_folder(), 'download'),
  };
  for (const [prefix, root] of Object.entries(folders))
    await server.register(files, { root, prefix, index: false, decorateReply: false, suppressWarning: true });
}

/** The app page as it leaves, by its encoding. It is made again when what it was made from has changed. */
type Page = { made_from: string; links: string; bodies: Map<string, Buffer> };
let page: Page | undefined;

async function send_page(request: FastifyRequest, reply: FastifyReply): Promise<FastifyReply> {
  const file = join(CLIENT, 'index.html');
  const { mtimeMs } = await stat(file);
  const made_from = `${mtimeMs} ${has_android_app()}`;
  if (page?.made_from !== made_from) page = await prepared(made_from, app_page(await readFile(file, 'utf8')));
  const accepted = String(request.headers['accept-encoding'] ?? '');
  const encoding = ['br', 'gzip'].find((name) => accepted.includes(name)) ?? '';
  if (encoding) reply.header('Content-Encoding', encoding);
  return reply
    .headers({
      'Cache-Control': NEVER_KEPT,
      Vary: 'Accept-Encoding',
      Link: page.links,
      // In somebody else's frame a member could be led to tap what he does not see.
      'X-Frame-Options': 'DENY',
    })
    .type('text/html; charset=utf-8')
    .send(page.bodies.get(encoding));
}

async function prepared(made_from: string, text: string): Promise<Page> {
  const bodies = new Map([
    ['', Buffer.from(text)],
    ['br', await promisify(brotliCompress)(text)],
    ['gzip', await promisify(gzip)(text)],
  ]);
  return { made_from, links: preload_links(text), bodies };
}

/** The app's files as a header: a slow phone asks for them before it has read the page. */
const preload_links = (page: string): string =>
  [...page.matchAll(/ (?:src|href)="(\/assets-spa\/[^"]*)"/g)]
    .map(([, file = '']) => {
      const kind = file.endsWith('.css') ? 'rel=preload; as=style' : 'rel=modulepreload';
      return `<${file}>; ${kind}; crossorigin`;
    })
    .join(', ');
