import { type MenuEntry, visibleMenuEntries } from '../menu.ts';

type Place = { pathname: string; search: string };
type Viewer = Parameters<typeof visibleMenuEntries>[0];

const sections = [
  { id: 'services', title: 'Services' },
  { id: 'history', title: 'History & reports' },
  { id: 'money', title: 'Money' },
  { id: 'account', title: 'Account' },
] as const;

/** These stand in the menu by themselves, outside the folding groups. */
const standing = new Set(['/user/wallet', '/user/wallet?tab=add', '/admin']);

export function sideMenuGroups(user: Viewer) {
  const entries = visibleMenuEntries(user).filter((entry) => !entry.moreOnly && !standing.has(entry.to));
  return sections
    .map((section) => ({ ...section, items: entries.filter((entry) => entry.group === section.id) }))
    .filter((section) => section.items.length > 0);
}

/** Whether an entry stands for the page that is shown, which may be one of several on the same path. */
export function isCurrent({ to }: Pick<MenuEntry, 'to'>, { pathname, search }: Place): boolean {
  const [path, query] = to.split('?');
  if (path !== pathname) return false;
  const given = new URLSearchParams(search);
  return query
    ? [...new URLSearchParams(query)].every(([name, value]) => given.get(name) === value)
    : !['t', 'c', 'tab'].some((name) => given.has(name));
}
