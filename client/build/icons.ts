import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

const LIST = new URL('../esm/lucide-react.mjs', import.meta.resolve('lucide-react'));

/** Imports each icon from its own file: the list of all 1,900 says nothing about which page needs which. */
export function singleIcons(): Plugin {
  const files = new Map<string, string>();
  const exported = /export \{([^}]*)\} from '.\/icons\/(.*)\.mjs'/g;
  for (const [, names, file] of readFileSync(LIST, 'utf8').matchAll(exported)) {
    for (const [, name] of names!.matchAll(/default as (\w+)/g)) files.set(name!, file!);
  }
  const single = (name: string) => {
    const [icon, own = icon] = name.split(/\s+as\s+/);
    const file = files.get(icon!);
    return file
      ? `import ${own} from 'lucide-react/icons/${file}';`
      : `import { ${name} } from 'lucide-react';`;
  };
  return {
    name: 'single-icons',
    apply: 'build',
    enforce: 'post',
    transform: {
      filter: { id: /client[\\/].*\.tsx?$/, code: /lucide-react/ },
      handler: (code) =>
        code.replace(/import \{([^}]*)\} from ["']lucide-react["'];?/g, (_, names: string) =>
          names
            .trim()
            .split(/\s*,\s*/)
            .filter(Boolean)
            .map(single)
            .join(' '),
        ),
    },
  };
}

/** Every stroke of an icon comes with a random key, which no compression shortens. Its place serves as well. */
export const shortIconKeys = (): Plugin => ({
  name: 'short-icon-keys',
  apply: 'build',
  transform: {
    filter: { id: /lucide-react[\\/]dist[\\/]esm[\\/]icons[\\/]/ },
    handler(code) {
      let place = 0;
      return code.replace(/\bkey: "\w+"/g, () => `key: "${place++}"`);
    },
  },
});
