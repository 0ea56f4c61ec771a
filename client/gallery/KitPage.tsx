/*
 * Puts all the samples on one page under a switch for the theme. The sample sections take no props
 * and keep their own state, so a change of theme restyles them without resetting what was typed.
 */
import { useState } from 'react';
import { readTheme, setTheme, type Theme } from '../frame/theme.ts';
import { page } from '../kit/page.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { Basics } from './Basics.tsx';
import { Fields } from './Fields.tsx';
import { Lists } from './Lists.tsx';
import { Overlays } from './Overlays.tsx';
import { Payments } from './Payments.tsx';

/**
 * Made once, outside the component: inside it, each render would give a new component type and
 * React would mount the receipts afresh.
 */
const ReceiptSamples = page(() => import('../receipt/ReceiptSamples.tsx'));

/** Every piece in every state, to look at after a change. */
export default function KitPage() {
  // `readTheme` is the initialiser, so it sets the first value and is not asked again.
  const [theme, choose] = useState(readTheme);
  return (
    <div className="bg-page">
      <main className="mx-auto grid max-w-7xl grid-cols-1 gap-10 px-4 py-6 wide:px-6">
        <header className="flex flex-wrap items-center justify-between gap-4">
          <h1 className="font-semibold text-2xl">Kit</h1>
          <Tabs<Theme>
            label="Theme"
            value={theme}
            onChange={(next) => {
              setTheme(next);
              // Without this the page would not render again, and the tabs would still mark the
              // old theme.
              choose(next);
            }}
            tabs={[
              { value: 'system', label: 'Device' },
              { value: 'light', label: 'Light' },
              { value: 'dark', label: 'Dark' },
            ]}
          />
        </header>
        <Overlays />
        <section className="grid grid-cols-1 gap-2">
          <h2 className="font-semibold text-xl">Receipts</h2>
          <ReceiptSamples />
        </section>
        <Basics />
        <Fields />
        <Lists />
        <Payments />
      </main>
    </div>
  );
}
