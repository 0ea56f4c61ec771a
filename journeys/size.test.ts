/*
 * Builds the client once in memory and checks how its code is divided into files: the compressed
 * size of a member's first page, circular imports between files, and where heavy code ends up. The
 * checks rest on filesFor, which goes from source modules to the output files that a browser must
 * load for them.
 */
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { test } from 'node:test';
import { brotliCompressSync } from 'node:zlib';
import { build, type Rolldown } from 'vite';
import { AHEAD, memberPages } from '../client/pages.ts';

/**
 * The limit in bytes for the sum of the files, each compressed with Brotli on its own.
 */
const MOST = 136_500;

/** Where a signed-in member arrives. */
const FIRST_PAGES = ['/index.html', '/shell/MemberFrame.tsx', '/home/DashboardPage.tsx'];

/** What few need, and only after a tap. */
const HEAVY = {
  PDF: /node_modules\/@cantoo\/pdf-lib\//,
  QR: /node_modules\/qrcode\//,
  spreadsheet: /node_modules\/read-excel-file\/|client\/bills\/sheets\//,
  drawing: /client\/documents\/drawing\//,
};

/**
 * With write off nothing is put on disk, and the result carries the code and module ids that the
 * tests read.
 */
const built = await build({ configFile: 'vite.config.ts', logLevel: 'error', build: { write: false } });
const { output } = built as Rolldown.RolldownOutput;

type Files = Iterable<(typeof output)[number]>;

/**
 * Styles and other assets carry no module list, so they add nothing here.
 */
const modulesIn = (files: Files) =>
  [...files].flatMap((file) => (file.type === 'chunk' ? file.moduleIds : []));

/** The files that hold these modules, with the scripts and styles that come with them. */
function filesFor(modules: string[]) {
  const needed = new Set(
    modules.map((module) => {
      const holder = output.find((file) => modulesIn([file]).some((id) => id.endsWith(module)));
      assert.ok(holder, `no chunk for ${module}`);
      return holder;
    }),
  );
  // The set grows while it is walked, and a Set also visits what is added on the way, so imports
  // of imports are followed too. A file already in it is not added again, which ends the walk even
  // in a circle. Dynamic imports are not in file.imports and stay out.
  for (const file of needed) {
    if (file.type !== 'chunk') continue;
    const names = [...file.imports, ...(file.viteMetadata?.importedCss ?? [])];
    for (const other of output) if (names.includes(other.fileName)) needed.add(other);
  }
  return [...needed];
}

/**
 * Finds overlays by reading the sources, as a chunk does not tell which dynamic import is one. The
 * pattern needs the form overlay(() => import('...')) with single quotes; the path found is joined
 * to the folder of the importing file.
 */
const overlaysIn = (files: Files) =>
  modulesIn(files)
    .filter((id) => /\/client\/.*\.tsx$/.test(id))
    .flatMap((id) =>
      [...readFileSync(id, 'utf8').matchAll(/\boverlay(?:<.*>)?\(\s*\(\) =>\s*import\('(.+?)'\)/g)].map(
        ([, file]) => join(dirname(id), file!),
      ),
    );

test('what a member needs for the first page is small enough for a slow phone', () => {
  const sizes = filesFor(FIRST_PAGES).map(
    (file) =>
      [file.fileName, brotliCompressSync(file.type === 'chunk' ? file.code : file.source).length] as const,
  );
  const sum = sizes.reduce((total, [, size]) => total + size, 0);
  assert.ok(sum <= MOST, `${sum} bytes: ${sizes.map(([name, size]) => `${name} ${size}`).join(', ')}`);
});

test('no two files import each other, or one would run before what it needs', () => {
  const chunks = new Map(output.flatMap((file) => (file.type === 'chunk' ? [[file.fileName, file]] : [])));
  // Collects everything a file reaches through static imports. If a imports b and b imports a, the
  // set for a grows from b to b and a, and a is reported.
  const circles = [...chunks.values()].filter(({ fileName, imports }) => {
    const below = new Set(imports);
    for (const name of below) for (const next of chunks.get(name)?.imports ?? []) below.add(next);
    return below.has(fileName);
  });
  assert.deepEqual(
    circles.map(({ moduleIds }) => moduleIds),
    [],
  );
});

test('heavy code is neither in the first page nor in what is fetched ahead', () => {
  // The path is taken from the text of the route's loader function: import('./x/Page.tsx') gives
  // /x/Page.tsx, the form that filesFor compares with the end of module ids.
  const pages = AHEAD.map((route) => /import\('\.(.+?)'\)/.exec(String(memberPages[route]))![1]!);
  const overlays = overlaysIn(filesFor(FIRST_PAGES));
  // If the way overlays are written changes, the pattern finds none and the check below would pass
  // without looking at any.
  assert.ok(overlays.length > 0, 'no overlay was found');
  for (const [kind, heavy] of Object.entries(HEAVY)) {
    const isIn = (files: Files) => modulesIn(files).some((id) => heavy.test(id));
    // The same guard for the patterns in HEAVY: a kind that is nowhere in the build means its
    // pattern no longer fits.
    assert.ok(isIn(output), `the ${kind} code has moved`);
    // Each entry is followed alone, so that a failure names the page or overlay that pulls the
    // heavy code in.
    const bringers = [...FIRST_PAGES, ...pages, ...overlays].filter((page) => isIn(filesFor([page])));
    assert.deepEqual(bringers, [], `these bring the ${kind} code`);
  }
});
