// The last step of `npm test`.
import { globSync } from 'node:fs';
import { run } from 'node:test';
import { spec } from 'node:test/reporters';

/** What takes longest begins first, so that no long file is left alone at the end. */
const FOLDERS = ['journeys', 'service/house', 'service', '**'];

const files = FOLDERS.flatMap((folder) =>
  globSync(`${folder}/**/*.test.ts`, { exclude: ['node_modules'] }).sort(),
);

run({ files: [...new Set(files)], concurrency: true, timeout: 180_000 })
  .on('test:fail', () => {
    process.exitCode = 1;
  })
  .compose(spec)
  .pipe(process.stdout);
