/*
 * Feeds import_faults with made-up files, so no real source has to break a rule. faults_of turns a
 * chain of paths into files that each import the next and joins whatever is said about them into
 * one text, which the tests match; an empty text means that nothing was wrong.
 */
import assert from 'node:assert/strict';
import { posix } from 'node:path';
import test from 'node:test';
import { import_faults } from './imports.ts';

/**
 * Spread over three lines on purpose: the fault must name the line of the path, hence "a.ts:3"
 * below.
 */
const named = (path: string) => `import {\n  a,\n} from '${path}';`;

/** What the check says of files that each import the next. */
function faults_of(chain: string[], write = named) {
  // The last of a chain gets no text of its own. It is only a target, or, in a circle, a file that
  // stands earlier in the chain already.
  const sources = chain.slice(0, -1).map((file, at) => {
    // The leading ./ is needed for a neighbour such as b.ts, since only paths that begin with a
    // dot count as imports; before ../ it does no harm.
    const path = posix.relative(posix.dirname(file), chain[at + 1]!);
    return [file, write(`./${path}`)] as const;
  });
  return import_faults(new Map(sources)).join('\n');
}

test('an import runs downwards, or the writer is told what to do', () => {
  const cases: [from: string, to: string, said: RegExp][] = [
    ['service/recharge/a.ts', 'service/money/b.ts', /^$/],
    ['service/money/deep/a.ts', 'service/money/b.ts', /^$/],
    ['client/frame/a.ts', 'contract/b.ts', /^$/],
    ['simulators/a.ts', 'service/bills/b.ts', /^$/],
    ['service/frame/a.test.ts', 'service/money/b.ts', /^$/],
    ['service/money/a.ts', 'service/recharge/b.ts', /a\.ts:3 imports .*"recharge" stands above "money"/s],
    ['client/kit/a.tsx', 'client/receipt/deep/b.tsx', /stands above/],
    ['service/wallet/a.ts', 'service/endpoints.ts', /stands above/],
    ['service/bills/a.ts', 'simulators/b.ts', /stands above/],
    ['client/bills/a.ts', 'client/gifts/b.ts', /same floor/],
    ['client/home/a.ts', 'service/database/b.ts', /share only contract/],
    ['contract/a.ts', 'client/frame/b.ts', /imports from neither/],
    ['service/house/a.ts', 'test/world.ts', /Only tests/],
    ['client/attic/a.ts', 'client/kit/b.ts', /client\/attic has no floor/],
  ];
  for (const [from, to, said] of cases) assert.match(faults_of([from, to]), said, `${from} → ${to}`);
});

test('no way of writing an import passes unseen', () => {
  for (const form of [
    "import type { A } from '%'",
    "export * from '%'",
    "import '%'",
    "() => import(\n'%')",
  ]) {
    // frame lies on the lowest floor of the client and kit above it, so a form that is recognised
    // must give a fault.
    const said = faults_of(['client/frame/a.ts', 'client/kit/b.ts'], (path) => form.replace('%', path));
    assert.match(said, /stands above/, form);
  }
});

test('a circle is named without the file that only leads into it', () => {
  // The walk starts at way.ts, the first key, and meets a.ts twice; the circle is cut from its
  // first place in the path.
  const said = faults_of(['way', 'a', 'b', 'c', 'a'].map((name) => `contract/${name}.ts`));
  assert.match(said, /other: contract\/a\.ts → contract\/b\.ts → contract\/c\.ts → contract\/a\.ts\n/);
});
