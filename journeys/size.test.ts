import assert from 'node:assert/strict';
import { test } from 'node:test';
import { brotliCompressSync } from 'node:zlib';
import { build, type Rolldown } from 'vite';

const MOST = 180_000;

/** Where a signed-in member arrives. */
const FIRST_PAGES = ['/index.html', '/shell/MemberFrame.tsx', '/home/DashboardPage.tsx'];

test('what a member needs for the first page is small enough for a slow phone', async () => {
  const built = await build({ configFile: 'vite.config.ts', logLevel: 'error', build: { write: false } });
  const files = new Map((built as Rolldown.RolldownOutput).output.map((file) => [file.fileName, file]));
  const needed = new Set<string>();

  function need(name: string) {
    if (needed.has(name)) return;
    needed.add(name);
    const file = files.get(name);
    if (file?.type !== 'chunk') return;
    file.imports.forEach(need);
    file.viteMetadata?.importedCss.forEach(need);
  }
  for (const page of FIRST_PAGES) {
    const chunk = [...files.values()].find(
      (file) => file.type === 'chunk' && file.moduleIds.some((id) => id.endsWith(page)),
    );
    assert.ok(chunk, `no chunk for ${page}`);
    need(chunk.fileName);
  }

  const sizes = [...needed].map((name) => {
    const file = files.get(name)!;
    return [name, brotliCompressSync(file.type === 'chunk' ? file.code : file.source).length] as const;
  });
  const sum = sizes.reduce((total, [, size]) => total + size, 0);
  assert.ok(sum <= MOST, `${sum} bytes: ${sizes.map(([name, size]) => `${name} ${size}`).join(', ')}`);
});
