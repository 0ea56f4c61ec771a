/*
 * Shows the promo codes as cards, narrowed by a search text and by one chosen kind. Both filters
 * live here and work on the codes passed in, so typing or choosing a chip asks the server for
 * nothing. The remaining card props go on to each `CodeCard` untouched.
 */
import { useState } from 'react';
import type { ListedPromo } from '../../../contract/promo-desk.ts';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { type CardProps, CodeCard } from './CodeCard.tsx';
import { promoCodeState, STATES } from './words.ts';

/**
 * The chips between 'All' and 'Public' come from `STATES`, so a state added there gets its chip
 * here.
 */
const KINDS = ['All', ...Object.values(STATES).map(({ label }) => label), 'Public'];

/**
 * 'Public' cuts across the states: a public code counts under its state and under 'Public', so the
 * chips' counts can add up to more than 'All'. Those counts ignore the search text.
 */
const isOfKind = (code: ListedPromo, kind: string) =>
  kind === 'Public' ? code.is_public === 1 : kind === 'All' || STATES[promoCodeState(code)].label === kind;

export function CodeList({ codes, ...card }: CardProps & { codes: ListedPromo[] }) {
  const [q, setQ] = useState('');
  const [kind, setKind] = useState('All');
  // The fields are joined by spaces and compared in lower case, so a search can run from the end
  // of one field into the next. An empty search finds everything.
  const isFound = ({ code, title, tag, note }: ListedPromo) =>
    `${code} ${title} ${tag} ${note}`.toLowerCase().includes(q.toLowerCase());
  return (
    <div className="grid grid-cols-1 gap-2">
      <SearchField placeholder="Search code, title, label, note" value={q} onChange={setQ} />
      <Chips many label="Which codes">
        {KINDS.map((one) => (
          <Chip
            key={one}
            selected={one === kind}
            count={codes.filter((code) => isOfKind(code, one)).length}
            onClick={() => setKind(one)}
          >
            {one}
          </Chip>
        ))}
      </Chips>
      <OfficeList
        label="Codes"
        count={false}
        rows={codes.filter((code) => isFound(code) && isOfKind(code, kind))}
        empty={
          codes.length > 0
            ? 'No code matches this filter.'
            : 'No promo codes yet. Tap New code, or start from a ready-made template.'
        }
        draw={(shown) => (
          <div className="grid grid-cols-1 gap-3">
            {shown.map((code) => (
              <CodeCard key={code.id} code={code} {...card} />
            ))}
          </div>
        )}
      />
    </div>
  );
}
