// The last step of `npm run check`.
import { globSync, readFileSync } from 'node:fs';
import { import_faults, readme_faults } from './imports.ts';

const read = (file: string) => readFileSync(file, 'utf8');
/**
 * Sorted, so that faults print in a steady order and a circle is told from the same file each
 * time.
 */
const files = globSync('{contract,service,client,simulators}/**/*.{ts,tsx}').sort();

const faults = [
  ...import_faults(new Map(files.map((file) => [file, read(file)]))),
  ...readme_faults(read('README.md')),
];
for (const fault of faults) console.error(`${fault}\n`);
// Setting exitCode, unlike process.exit(), lets pending error output drain.
if (faults.length > 0) process.exitCode = 1;
