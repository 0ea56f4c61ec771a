import cluster from 'node:cluster';
import { enableCompileCache } from 'node:module';
import { join, resolve } from 'node:path';

// Every worker compiles the same files, so the first one does it for all and for the next start.
enableCompileCache(join(import.meta.dirname, '../node_modules/.cache/compiled'));

const { home } = (await import('./house/place.ts')).options();
if (home) process.env.KAVRO_HOME = resolve(home);

// Each process loads only what it needs.
if (cluster.isPrimary) await (await import('./house/house.ts')).run_house();
else await (await import('./house/worker.ts')).run_worker();
