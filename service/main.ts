import cluster from 'node:cluster';
import { resolve } from 'node:path';
import { options } from './house/place.ts';

const { home } = options();
if (home) process.env.KAVRO_HOME = resolve(home);

// Each process loads only what it needs.
if (cluster.isPrimary) await (await import('./house/house.ts')).run_house();
else await (await import('./house/worker.ts')).run_worker();
