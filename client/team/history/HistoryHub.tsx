/*
 * Lists the histories a member may open, as one card for each group, and narrows them by a search
 * text or a chosen category. Both are held in local state, and the cards are worked out from them
 * on every render. The offered ids decide what may appear; the groups decide in which order.
 */
import { History, SearchX } from 'lucide-react';
import { useState } from 'react';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { LinkCard } from '../../kit/LinkCard.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { Heading } from './Heading.tsx';
import { HISTORY_GROUPS, type HistoryId, historyLook } from './histories.ts';

export function HistoryHub({ offered }: { offered: HistoryId[] }) {
  const [search, setSearch] = useState('');
  // Empty stands for all categories. Pressing the chosen chip again returns to it.
  const [chosen, choose] = useState('');
  const text = search.trim().toLowerCase();
  // An empty search is part of every name, so it keeps all offered entries. Groups left without
  // entries are dropped, which is why a card can take its colour from looks[0] without a check.
  const groups = HISTORY_GROUPS.map((group) => ({
    ...group,
    looks: group.tabs
      .filter((id) => offered.includes(id))
      .map(historyLook)
      .filter(({ name }) => name.toLowerCase().includes(text)),
  })).filter(({ looks }) => looks.length > 0);
  // Applied after the groups are built, so the chips still list the other categories when one is
  // chosen.
  const shown = groups.filter(({ id }) => !chosen || id === chosen);

  return (
    <div className="@container grid grid-cols-1 gap-3">
      <Heading icon={History} title="Your history" text="Every order, payment and earning in one place" />
      <SearchField placeholder="Find a history, e.g. DTH, wallet, PAN" value={search} onChange={setSearch} />
      {!text && groups.length > 1 && (
        <Chips label="Category">
          <Chip selected={!chosen} onClick={() => choose('')}>
            All
          </Chip>
          {groups.map(({ id, chip, icon: Icon }) => (
            <Chip key={id} selected={id === chosen} onClick={() => choose(id === chosen ? '' : id)}>
              <Icon aria-hidden className="size-4" />
              {chip}
            </Chip>
          ))}
        </Chips>
      )}
      <div className="grid grid-cols-1 gap-4 @2xl:grid-cols-2">
        {shown.map(({ id, title, note, icon, looks }) => (
          <LinkCard
            key={id}
            {...{ title, note, icon }}
            color={looks[0]!.color}
            count={looks.length}
            entries={looks.map(({ to, name, icon, color }) => ({ to, n: name, i: icon, c: color }))}
          />
        ))}
      </div>
      {shown.length === 0 && <EmptyState icon={SearchX} title={`No history matches “${search.trim()}”.`} />}
    </div>
  );
}
