import type { ReactNode } from 'react';
import { CLASS } from '../frame/classes.ts';
import { cx } from '../kit/cx.ts';

interface Figure<Key extends string> {
  key: Key;
  label: string;
  value: ReactNode;
  /** Only tells; it filters nothing. */
  still?: boolean;
}

interface Props<Key extends string> {
  label: string;
  figures: readonly Figure<Key>[];
  /** The figure that the list below is filtered by. */
  chosen: Key | '';
  onChoose: (key: Key | '') => void;
}

/** What matters at a glance. A press shows only what was counted, another one everything again. */
export const Figures = <Key extends string>({ label, figures, chosen, onChoose }: Props<Key>) => (
  // biome-ignore lint/a11y/useSemanticElements: nothing here is filled in
  <div role="group" aria-label={label} className="grid grid-cols-2 gap-2 wide:grid-cols-4 wide:gap-3">
    {figures.map(({ key, label: name, value, still }) => {
      const words = (
        <>
          <span className="figures block font-semibold text-2xl">{value}</span>
          <span className={cx('block text-sm', chosen === key ? 'opacity-80' : 'text-soft')}>{name}</span>
        </>
      );
      const look = 'rounded-card px-4 py-3 text-left shadow-card';
      return still ? (
        <div key={key} className={cx(look, 'bg-card')}>
          {words}
        </div>
      ) : (
        <button
          key={key}
          type="button"
          aria-pressed={chosen === key}
          onClick={() => onChoose(chosen === key ? '' : key)}
          className={cx(
            CLASS.button,
            look,
            'transition',
            chosen === key ? 'bg-ink text-card' : 'bg-card hover:ring-1 hover:ring-edge',
          )}
        >
          {words}
        </button>
      );
    })}
  </div>
);
