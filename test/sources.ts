import { createHash } from 'node:crypto';
import { existsSync, globSync, readFileSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';

const ROOT = join(import.meta.dirname, '..');

/** One hash over these files and everything of ours that they import, however far down. */
export function hash_of_sources(patterns: string[]): string {
  const named = globSync(patterns, { cwd: ROOT }).filter((file) => !file.endsWith('.test.ts'));
  const files = new Set(named.filter((file) => statSync(join(ROOT, file)).isFile()).sort());
  const hash = createHash('sha256');
  // A set's loop also visits what is added on the way.
  for (const file of files) {
    const content = readFileSync(join(ROOT, file));
    hash.update(content);
    for (const [, path] of String(content).matchAll(/(?:from |import\(?\s*)'(\.[^']+)'/g)) {
      const imported = join(dirname(file), path!);
      if (existsSync(join(ROOT, imported))) files.add(imported);
    }
  }
  return hash.digest('hex').slice(0, 12);
}
