/*
 * Serves the built client from a local HTTP server and opens a browser beside it. The request
 * handler reads the returned object on every request, so a test can cut the connections, replace
 * the answer for a path, or see which paths were asked, all while the site runs. Server and object
 * live until the after hook closes the server.
 */
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join } from 'node:path';
import { after } from 'node:test';
import { openBrowser } from './browser.ts';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.png': 'image/png',
  '.webmanifest': 'application/manifest+json',
};

const CLIENT = join(import.meta.dirname, '../dist/client');

type Answer = { status?: number; type?: string; body: string | Buffer };

/** The built client on a site whose answers a test can change, and a browser to look at it. */
export async function openSite() {
  const site = {
    /** While true every connection is cut. */
    away: false,
    /** Answers that go before the files, by their path. */
    answers: new Map<string, (body: string) => Answer>(),
    asked: [] as string[],
  };

  const fileAt = async (path: string): Promise<Answer> => {
    try {
      return { body: await readFile(join(CLIENT, path)), type: TYPES[extname(path)] };
    } catch {
      // A missing path with an extension is a missing file and gives 404. One without, such as
      // /user/shop, is taken for a page of the client and gets index.html.
      if (extname(path)) return { status: 404, body: 'Not found' };
      return { body: await readFile(join(CLIENT, 'index.html')), type: TYPES['.html'] };
    }
  };

  const server = createServer(async (request, response) => {
    if (site.away) return request.socket.destroy();
    const path = decodeURI(new URL(request.url!, 'http://site').pathname);
    // Noted after the cut above, so requests made while away is true do not appear in the list.
    site.asked.push(path);
    let sent = '';
    for await (const part of request) sent += part;
    const answer = site.answers.get(path)?.(sent) ?? (await fileAt(path));
    response
      .writeHead(answer.status ?? 200, { 'Content-Type': answer.type ?? 'application/json' })
      .end(answer.body);
  });
  // Port 0 lets the system choose a free one, which is known only once the server listens; the url
  // below is therefore built after this.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const browser = await openBrowser();
  after(() => {
    // close() alone would wait for connections that the browser keeps open.
    server.closeAllConnections();
    server.close();
  });

  // Adds to site itself and returns it. With a copy, a test's change to away would never reach the
  // handler.
  return Object.assign(site, {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    browser,
  });
}
