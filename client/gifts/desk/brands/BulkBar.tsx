/*
 * Turns many brands on or off, or sets their discount, in one request. The targets are worked out
 * anew on each render from the brands in sight and the ticks; a press only opens a question, and
 * the request goes out when that is confirmed. The heading, the note and the question follow the
 * same choice of targets.
 */
import { useState } from 'react';
import type { DeskBrand } from '../../../../contract/gift-desk.ts';
import { Button } from '../../../kit/Button.tsx';
import { Card } from '../../../kit/Card.tsx';
import { counted } from '../../../kit/format.ts';
import { TextField } from '../../../kit/TextField.tsx';
import { typedDecimal } from '../../../kit/typed-decimal.ts';
import type { Deeds } from '../../../office/useDeeds.tsx';
import type { Ticks } from '../../../office/useTicks.ts';
import { told } from '../../../shell/callAdmin.ts';
import { nice } from '../../words.ts';

interface Props {
  shown: DeskBrand[];
  category: string;
  ticks: Ticks;
  deeds: Deeds;
}

/** Acts on the ticked brands that are in sight, or on all in sight. */
export function BulkBar({ shown, category, ticks, deeds }: Props) {
  const [discount, setDiscount] = useState('');
  const [error, setError] = useState('');
  const ticked = ticks.keys.size > 0;
  // With a, b and c in sight and b and x ticked, only b is acted on. With no ticks it is all
  // three.
  const ids = shown.map(({ id }) => id).filter((id) => !ticked || ticks.keys.has(id));
  // Ticks that are all out of sight leave no targets, so the buttons are disabled and do not fall
  // back to everything shown.
  const shut = deeds.busy || ids.length === 0;
  // The category is named only when nothing is ticked, because the ticks then no longer stand for
  // the whole of it.
  const ask = (op: string, verb: string, action: string) =>
    deeds.ask({
      title: 'Gift card brands',
      question: `${verb} ${counted(ids.length, 'brand')}${category && !ticked ? ` of ${nice(category)}` : ''}?`,
      action,
      pin: false,
      // The ids are those from the moment of asking, so the request matches the number in the
      // question. Ticks are cleared after a failure too.
      run: () => told('hubble_bulk', { ids, op, discount_pct: discount }).finally(ticks.clear),
    });
  // 0.5 and 100 pass, while 0 and 100.5 bring up the error. Text that is no number fails both
  // comparisons and ends there too.
  const setAll = () =>
    Number(discount) > 0 && Number(discount) <= 100
      ? ask('discount', `Set the Hubble discount to ${discount}% for`, 'Set')
      : setError('Type a discount between 0 and 100 first.');
  return (
    <Card
      title={ticked ? `${ids.length} ticked` : `${shown.length} shown`}
      note={`Actions below apply to ${ticked ? 'the ticked brands' : `all shown${category && ` in ${nice(category)}`}`}`}
      action={
        <Button
          kind="quiet"
          size="small"
          className="shrink-0"
          onClick={ticked ? ticks.clear : () => ticks.set(ids, true)}
        >
          {ticked ? 'Clear ticks' : `Tick all ${shown.length}`}
        </Button>
      }
    >
      <div className="flex flex-wrap items-end gap-2">
        <Button kind="plain" disabled={shut} onClick={() => ask('on', 'Turn ON', 'Turn on')}>
          Turn on
        </Button>
        <Button kind="plain" disabled={shut} onClick={() => ask('off', 'Turn OFF', 'Turn off')}>
          Turn off
        </Button>
        <div className="flex items-end gap-2 wide:ml-auto">
          <TextField
            label="Discount %"
            inputMode="decimal"
            value={discount}
            onChange={(typed) => {
              // Typing takes the old error away, since it spoke of the former value.
              setDiscount(typedDecimal(typed));
              setError('');
            }}
            className="w-28"
          />
          <Button kind="plain" size="large" disabled={shut || !discount} onClick={setAll}>
            Set
          </Button>
        </div>
      </div>
      {error && (
        <p role="alert" className="mt-2 text-bad text-dense">
          {error}
        </p>
      )}
    </Card>
  );
}
