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

function everythingBelow(ids: string[], graph: Graph): Set<string> {
  const found = new Set(ids);
  for (const id of found) for (const next of graph.getModuleInfo(id)?.importedIds ?? []) found.add(next);
  return found;
}

function filesOfModules(graph: Graph): Map<string, string> {
  const files = new Map<string, string>();
  for (const [name, first] of Object.entries(FIRST)) {
    const pages = first.map((file) => join(CLIENT, file));
    for (const id of everythingBelow(pages, graph)) files.set(id, fileOf(id, name, files.has(id)));
  }
  // A piece takes along what it imports: two files that import each other would start in the wrong order.
  for (const lower of ['pieces', 'app']) {
    const held = [...files.keys()].filter((id) => files.get(id) === lower);
    for (const id of everythingBelow(held, graph)) if (files.get(id) !== 'app') files.set(id, lower);
  }
  return files;
}

function fileOf(id: string, first: string, neededBefore: boolean): string {
  if (neededBefore) return 'app';
  if (!PIECES.test(id)) return first;
  // A member does not wait for what only the website draws.
  return first === 'visitors' ? 'pieces' : 'app';
}

let known: Map<string, string> | undefined;

/** The file that a module goes into; null when no first page needs it. */
export function firstFile(id: string, graph: Graph): string | null {
  known ??= filesOfModules(graph);
  return known.get(id) ?? null;
}
