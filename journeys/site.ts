import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { extname, join } from 'node:path';
import { chromium } from 'playwright-core';
import { build } from 'vite';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.png': 'image/png',
  '.webmanifest': 'application/manifest+json',
};

type Answer = { status?: number; type?: string; body: string | Buffer };

/** The built client on a site whose answers a test can change, and a browser to look at it. */
export async function openSite() {
  const files = await mkdtemp(join(tmpdir(), 'kavro-site-'));
  await build({ configFile: 'vite.config.ts', logLevel: 'error', build: { outDir: files } });

  const site = {
    /** While true every connection is cut. */
    away: false,
    /** Answers that go before the files, by their path. */
    answers: new Map<string, (body: string) => Answer>(),
    asked: [] as string[],
  };

  const fileAt = async (path: string): Promise<Answer> => {
    try {
      return { body: await readFile(join(files, path)), type: TYPES[extname(path)] };
    } catch {
      if (extname(path)) return { status: 404, body: 'Not found' };
      return { body: await readFile(join(files, 'index.html')), type: TYPES['.html'] };
    }
  };

  const server = createServer(async (request, response) => {
    if (site.away) return request.socket.destroy();
    const path = decodeURI(new URL(request.url!, 'http://site').pathname);
    site.asked.push(path);
    let sent = '';
    for await (const part of request) sent += part;
    const answer = site.answers.get(path)?.(sent) ?? (await fileAt(path));
    response
      .writeHead(answer.status ?? 200, { 'Content-Type': answer.type ?? 'application/json' })
      .end(answer.body);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });

  return Object.assign(site, {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    browser,
    async close() {
      await browser.close();
      server.closeAllConnections();
      server.close();
      await rm(files, { recursive: true });
    },
  });
}
