/*
 * Lists what the member may open, either as cards under tabs or as the result of a search. The
 * visible menu entries are worked out on each render, and both views filter that same list. A
 * query that is more than spaces replaces the tabs with the matches from all groups. The chosen
 * tab and the text are held by the page itself, so clearing the search brings back the tab that
 * was open before.
 */
import { ArrowRight, Coins, LogOut, Search } from 'lucide-react';
import { type CSSProperties, useState } from 'react';
import { Link } from 'react-router';
import { useAuth } from '../frame/session.tsx';
import { useServiceSwitches } from '../frame/switches.ts';
import { Button } from '../kit/Button.tsx';
import { IconTile } from '../kit/Icon.tsx';
import { LinkCard } from '../kit/LinkCard.tsx';
import { SearchField } from '../kit/SearchField.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { type MenuEntry, visibleMenuEntries } from '../menu.ts';
import { usePastServices } from '../shell/past-services.ts';
import { useShopOn, useShopUsed } from '../shell/shop.ts';
import { MORE_CATEGORIES, MORE_TABS, matches, moreCategoryOf, type Tab } from './more/categories.ts';
import { MoreHero } from './more/MoreHero.tsx';
import './more/more.css';

/** Everything that the member can open, sorted and searchable. */
export default function More() {
  const { user, signOut } = useAuth();
  const [text, setText] = useState('');
  const [tab, setTab] = useState<Tab>('services');
  // Nothing here uses what these four hooks return. visibleMenuEntries is an ordinary function and
  // cannot make the page render again by itself when a switch or the shop's state changes.
  useServiceSwitches();
  useShopOn();
  useShopUsed();
  usePastServices();

  const entries = visibleMenuEntries(user ?? {});
  // Spaces around the words do not count, and a text of spaces alone keeps the tabs. The text as
  // typed still goes to Found, which quotes it in its message.
  const query = text.trim().toLowerCase();
  return (
    <div className="@container grid grid-cols-1 gap-4">
      {/* Who searches on a phone needs the room above the keyboard for what is found. */}
      <div className="grid grid-cols-1 gap-4 pointer-coarse:[.kb-open_&]:hidden">
        {user && <MoreHero user={user} />}
        <Link to="/user/plan" className="flex items-center gap-3 rounded-card bg-card p-4 shadow-card">
          <IconTile icon={Coins} color="#a64b06" size={40} />
          <span className="min-w-0 flex-1">
            <b className="block font-semibold">Plan & Rates</b>
            <span className="block text-soft text-sm">
              {user?.plan_name && `${user.plan_name} · `}your commission and charges, service by service
            </span>
          </span>
          <ArrowRight aria-hidden className="size-5 shrink-0 text-faint" />
        </Link>
      </div>
      <SearchField
        value={text}
        onChange={setText}
        placeholder="Search any service or report"
        aria-label="Search"
      />
      {query ? (
        <Found entries={entries.filter((entry) => matches(entry, query))} text={text} />
      ) : (
        <div className="more-tabs grid grid-cols-1 gap-4">
          <Tabs
            label="More"
            value={tab}
            onChange={setTab}
            tabs={MORE_TABS.map((shown) => ({
              value: shown.id,
              label: <TabLabel {...shown} count={entries.filter(({ group }) => group === shown.id).length} />,
            }))}
          >
            <Cards tab={tab} entries={entries} />
          </Tabs>
        </div>
      )}
      <Button kind="danger" full icon={LogOut} onClick={signOut}>
        Logout
      </Button>
      <p className="pb-2 text-center text-faint text-sm">Kavro · Secure payments & recharge</p>
    </div>
  );
}

/**
 * The icon is renamed with a capital because JSX takes a lower-case tag for a plain HTML element.
 * The tab's colour travels in the --accent property set on the icon.
 */
const TabLabel = ({ title, icon: Icon, color, count }: (typeof MORE_TABS)[number] & { count: number }) => (
  <span className="grid justify-items-center gap-0.5 text-xs wide:flex wide:items-center wide:justify-center wide:gap-2 wide:text-dense">
    <Icon aria-hidden className="size-5 text-accent" style={{ '--accent': color } as CSSProperties} />
    <span>
      {title} <span className="font-normal text-faint tabular-nums">{count}</span>
    </span>
  </span>
);

function Cards({ tab, entries }: { tab: Tab; entries: MenuEntry[] }) {
  // An entry must fit both the tab's group and one of its categories to land on a card, and cards
  // left empty are dropped. The number on the tab goes by the group alone, so a new category id
  // has to be listed under its tab in MORE_CATEGORIES, or its entries are counted there without
  // being shown.
  const cards = MORE_CATEGORIES[tab]
    .map((category) => ({
      ...category,
      entries: entries.filter((entry) => entry.group === tab && moreCategoryOf(entry) === category.id),
    }))
    .filter((card) => card.entries.length > 0);
  return (
    <div className="grid grid-cols-1 gap-4 @2xl:grid-cols-2">
      {cards.map(({ id, ...card }) => (
        <LinkCard key={id} {...card} count={card.entries.length} />
      ))}
      {tab === 'history' && (
        <Link
          to="/user/reports"
          className="flex min-h-12 items-center justify-center gap-2 rounded-card font-semibold text-brand text-dense hover:bg-brand-tint @2xl:col-span-2"
        >
          Open the full history page
          <ArrowRight aria-hidden className="size-4" />
        </Link>
      )}
    </div>
  );
}

/**
 * The polite live region lets a screen reader announce the new count when it is idle instead of
 * cutting into what it is reading.
 */
const Found = ({ entries, text }: { entries: MenuEntry[]; text: string }) => (
  <div aria-live="polite">
    <LinkCard title={`${entries.length} found`} icon={Search} entries={entries}>
      <p className="mt-3 text-soft">Nothing matches “{text}”.</p>
    </LinkCard>
  </div>
);
