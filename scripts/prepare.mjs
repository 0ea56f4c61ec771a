// Runs before `npm start` and `npm test`, with whatever Node.js the machine has and perhaps no packages yet.
import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';

const for_tests = process.argv.includes('--tests');

install_packages();
if (for_tests || !has_own_database()) install_program('mariadbd', ['mariadb-server-core', 'mariadb-client']);
if (for_tests) install_program('chromium', ['chromium', 'fonts-liberation']);
build_client();

function install_packages() {
  const wanted = fingerprint([readFileSync('package-lock.json')]);
  const installed = 'node_modules/.installed';
  if (read(installed) === wanted) return;
  console.log('Installing the npm packages…');
  // One that breaks off is begun anew, also by another release.
  rmSync(installed, { force: true });
  remove_leftovers();
  // Another npm than ours would write the lock file anew, and the next `git pull` would refuse to replace it.
  run('npm', ['install', '--no-save', '--no-audit', '--no-fund', '--loglevel=error']);
  writeFileSync(installed, wanted);
}

/** Where an installation broke off, packages stand beside their places, and npm would refuse to put others there. */
function remove_leftovers() {
  const leftover = /(^|node_modules\/)(@[^/]+\/)?\.[^/]+-\w{8}$/;
  for (const path of existsSync('node_modules') ? readdirSync('node_modules', { recursive: true }) : [])
    if (leftover.test(path)) rmSync(join('node_modules', path), { recursive: true, force: true });
}

/** A configured home brings its own database login, so nothing has to run here. */
function has_own_database() {
  const file = join(process.env.KAVRO_HOME ?? 'home', 'local.json');
  try {
    return existsSync(file) && !JSON.parse(read(file)).demo;
  } catch {
    return true; // the service says what is wrong with it
  }
}

function install_program(program, packages) {
  const folders = [...(process.env.PATH ?? '').split(':'), '/usr/sbin', '/usr/local/sbin'];
  if (folders.some((folder) => existsSync(join(folder, program)))) return;
  const by_hand = `apt-get install ${packages.join(' ')}`;
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) {
    // A home that --home names may need none; the service knows, and says it.
    if (!for_tests) return;
    console.error(`The program ${program} is missing. Install it from the system's packages: ${by_hand}`);
    process.exit(1);
  }
  console.log(`Installing ${program} from the system's packages…`);
  const quiet = { DEBIAN_FRONTEND: 'noninteractive' };
  run('apt-get', ['update', '-qq'], quiet);
  run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', ...packages], quiet);
}

function build_client() {
  const sources = ['client', 'contract', 'vite.config.ts', 'package-lock.json'].flatMap(files_below);
  const wanted = fingerprint(sources.flatMap((file) => [file, readFileSync(file)]));
  const built = 'dist/client.built';
  if (existsSync('dist/client/index.html') && read(built) === wanted) return;
  console.log('Building the client…');
  // A service that still runs here goes on with the old one until the new one is whole.
  run('vite', ['build', '--outDir', resolve('dist/next'), '--logLevel', 'warn']);
  rmSync('dist/client', { recursive: true, force: true });
  renameSync('dist/next', 'dist/client');
  writeFileSync(built, wanted);
}

function files_below(path) {
  if (!statSync(path).isDirectory()) return [path];
  return readdirSync(path)
    .filter((name) => !name.includes('.test.'))
    .flatMap((name) => files_below(join(path, name)));
}

function fingerprint(parts) {
  const hash = createHash('sha256');
  for (const part of parts) hash.update(part);
  return hash.digest('hex');
}

function read(file) {
  return existsSync(file) ? readFileSync(file, 'utf8') : '';
}

function run(program, options, more = {}) {
  // The project's own Node.js and tools come first.
  const env = { ...process.env, PATH: `${resolve('node_modules/.bin')}:${process.env.PATH}`, ...more };
  try {
    execFileSync(program, options, { stdio: 'inherit', env });
  } catch {
    console.error(`${program} ${options.join(' ')} failed.`);
    process.exit(1);
  }
}
