/*
 * Picks a bench by the command line: `--years` hands `--home` and `--only` to measure_years,
 * otherwise sales.ts is imported.
 */
import { resolve } from 'node:path';
import { parseArgs } from 'node:util';

const { years, home, only } = parseArgs({
  options: { years: { type: 'boolean' }, home: { type: 'string' }, only: { type: 'string' } },
}).values;

if (years) {
  const { measure_years } = await import('./years/measure.ts');
  await measure_years(home ? resolve(home) : '', new RegExp(only ?? ''));
} else await import('./sales.ts');
