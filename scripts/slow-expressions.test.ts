import assert from 'node:assert/strict';
import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import test from 'node:test';
import { parseSync, Visitor } from 'vite';

const ROOT = join(import.meta.dirname, '..');

/** Slow ones that get only short texts, by what sees to it. */
const BOUNDED = new Set([
  // `without_markup` looks only before the last ">".
  '<[^>]*>',
  // Addresses that the office typed or a gateway gave.
  '\\/+$',
]);

/** What strangers repeat until an expression tries each piece of it again from every place. */
const PIECES =
  ' |\t|\n|0|9|a|A|_|अ|.|,|-|+|/|<|>|(|[|{|"|\\|=|&|%|:|@|;|₹|a.|a-|a=|a@|a@a.|0.|0,|1 | (|["|="|<a |<!--|{{|//'.split(
    '|',
  );
const LENGTH = 50_000;

test('no text that somebody sends keeps an expression busy', () => {
  const slow: string[] = [];
  const tried = new Set<string>();
  for (const file of globSync('{service,contract}/**/*.ts', { cwd: ROOT })) {
    if (file.includes('.test.')) continue;
    const { program } = parseSync(file, readFileSync(join(ROOT, file), 'utf8'));
    new Visitor({
      Literal(node) {
        if (!('regex' in node) || BOUNDED.has(node.regex.pattern) || tried.has(node.raw!)) return;
        tried.add(node.raw!);
        const expression = new RegExp(node.regex.pattern, node.regex.flags);
        for (const piece of PIECES) {
          const text = `${piece.repeat(LENGTH / piece.length)}\u0001`;
          const begun = process.cpuUsage();
          text.replace(expression, '');
          if (process.cpuUsage(begun).user < 300_000) continue;
          slow.push(`${file}: ${node.raw} with many "${piece}"`);
          return;
        }
      },
    }).visit(program);
  }
  assert.ok(tried.size > 300, `Only ${tried.size} expressions were seen.`);
  assert.deepEqual(slow, []);
});
