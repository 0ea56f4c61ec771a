import { join } from 'node:path';

type Graph = { getModuleInfo(id: string): { importedIds: readonly string[] } | null };

const CLIENT = join(import.meta.dirname, '..');

/** What a person needs for the first page comes in as few files as can be: on a slow phone each is a wait. */
const FIRST = {
  app: ['index.html'],
  home: ['shell/MemberFrame.tsx', 'home/DashboardPage.tsx'],
  visitors: ['website/PublicLayout.tsx', 'website/LandingPage.tsx', 'accounts/SignInPage.tsx'],
};

/** Every other page uses these too, and should not need a first page for them. */
const PIECES = /client[\\/]kit[\\/]|lucide-react/;

function everythingBelow(files: string[], graph: Graph): Set<string> {
  const found = new Set(files.map((file) => join(CLIENT, file)));
  for (const id of found) for (const next of graph.getModuleInfo(id)?.importedIds ?? []) found.add(next);
  return found;
}

let needed: [name: string, modules: Set<string>][] | undefined;

/** The file that a module goes into; null when no first page needs it. */
export function firstFile(id: string, graph: Graph): string | null {
  needed ??= Object.entries(FIRST).map(([name, files]) => [name, everythingBelow(files, graph)]);
  const names = needed.filter(([, modules]) => modules.has(id)).map(([name]) => name);
  return names.length > 1 || (names.length === 1 && PIECES.test(id)) ? 'app' : (names[0] ?? null);
}
