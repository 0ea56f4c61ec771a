import cluster from 'node:cluster';
import { enableCompileCache } from 'node:module';
import { join } from 'node:path';

// Every worker compiles the same files, so the first one does it for all and for the next start.
enableCompileCache(join(import.meta.dirname, '../node_modules/.cache/compiled'));

const { choose_home } = await import('./frame/config.ts');
const { options } = await import('./house/place.ts');
choose_home(options().home);

// Each process loads only what it needs.
if (cluster.isPrimary) await (await import('./house/house.ts')).run_house();
else await (await import('./house/worker.ts')).run_worker();
