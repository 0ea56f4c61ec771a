import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';
import { firstFile } from './client/build/chunks.ts';
import { shortIconKeys, singleIcons } from './client/build/icons.ts';

/** The running client and the site name their build with the same id, so both come from here. */
function buildId(): Plugin {
  const id = String(Date.now());
  return {
    name: 'build-id',
    config: () => ({ define: { __BUILD_ID__: JSON.stringify(id) } }),
    generateBundle() {
      this.emitFile({ type: 'asset', fileName: 'version.json', source: JSON.stringify({ id }) });
    },
  };
}

/** The launch screen is drawn before the app's styles are there; the app puts them into force when it starts. */
function stylesWait(): Plugin {
  return {
    name: 'styles-wait',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler: (html) => html.replace('<link rel="stylesheet"', '<link rel="preload" as="style"'),
    },
  };
}

/** The small first file runs as soon as it is there, not when the whole app is. */
function startsAhead(): Plugin {
  return {
    name: 'starts-ahead',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(html) {
        const [preload, file] =
          /<link rel="modulepreload"[^>]* href="([^"]*\/start-[^"]*)">\s*/.exec(html) ?? [];
        if (!preload) throw new Error('The app page has no start file');
        const script = `<script type="module" crossorigin src="${file}"></script>`;
        return html.replace(preload, '').replace('<script type="module"', `${script}\n    $&`);
      },
    },
  };
}

/** Writes `file.br` and `file.gz` beside every text file, so that the service never compresses by itself. */
function compressed(): Plugin {
  const texts = /\.(js|css|html|svg|json|webmanifest|txt)$/;
  const brotli = promisify(brotliCompress);
  const zip = promisify(gzip);
  return {
    name: 'compressed',
    apply: 'build',
    async writeBundle({ dir: output = '' }) {
      const files = await readdir(output, { recursive: true });
      await Promise.all(
        files
          // The service writes the app page anew at every start.
          .filter((file) => texts.test(file) && file !== 'index.html')
          .map(async (file) => {
            const path = join(output, file);
            const text = await readFile(path);
            await writeFile(
              `${path}.br`,
              await brotli(text, { params: { [constants.BROTLI_PARAM_SIZE_HINT]: text.length } }),
            );
            await writeFile(`${path}.gz`, await zip(text, { level: 9 }));
          }),
      );
    },
  };
}

export default defineConfig({
  root: join(import.meta.dirname, 'client'),
  base: '/',
  plugins: [
    react(),
    tailwindcss(),
    singleIcons(),
    shortIconKeys(),
    buildId(),
    stylesWait(),
    startsAhead(),
    compressed(),
  ],
  build: {
    outDir: join(import.meta.dirname, 'dist/client'),
    emptyOutDir: true,
    assetsDir: 'assets-spa',
    target: 'es2022',
    // The PDF library weighs 580 kB, and only who uploads papers fetches it.
    chunkSizeWarningLimit: 600,
    modulePreload: {
      polyfill: false,
      // The app page has these already.
      resolveDependencies: (_file, needed, { hostType }) =>
        hostType === 'html'
          ? needed
          : needed.filter((file) => !/[\\/](start|index|react|rolldown-runtime)-/.test(file)),
    },
    rolldownOptions: {
      output: {
        chunkFileNames: ({ name }) => `assets-spa/${name.split('~')[0]}-[hash].js`,
        codeSplitting: {
          groups: [
            // Stays in the browser's cache while releases change the rest.
            {
              name: 'react',
              test: /rolldown.runtime|node_modules[\\/](react|react-dom|react-router|scheduler)[\\/]/,
              priority: 3,
            },
            { name: 'start', test: /client[\\/]start\.ts$/, priority: 3 },
            { name: firstFile, debugName: 'first pages', includeDependenciesRecursively: false, priority: 2 },
            // Or it is merged with small pieces that the common pages need.
            {
              name: 'papers',
              test: /client[\\/]documents[\\/](drawing|papers)[\\/]/,
              includeDependenciesRecursively: false,
              priority: 2,
            },
            // Without these every icon that two pages share is a file of its own. Pieces are merged apart from the pages'
            // own parts, which use them: files that import each other would start in the wrong order. The test of the first
            // page's size looks out for that.
            ...[/client[\\/](kit|logos|frame)[\\/]|contract[\\/]|node_modules/, /./].map((test) => ({
              name: 'shared',
              test,
              minShareCount: 2,
              entriesAware: true,
              entriesAwareMergeThreshold: 3_000,
              priority: 1,
            })),
          ],
        },
      },
    },
  },
});
