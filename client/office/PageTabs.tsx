import type { ReactNode } from 'react';
import { useSearchParams } from 'react-router';
import { Tabs } from '../kit/Tabs.tsx';
import { mayLeave } from '../kit/useUnsaved.ts';

interface Tab {
  value: string;
  label: string;
  /** Null while it is not known. */
  count?: number | null;
  /** Drawn, and so loaded, only while the tab is chosen. */
  page: ReactNode;
}

/** The parts of one page. The chosen one stands in the address as `tab`, and each begins without the other's filters. */
export function PageTabs({ label, tabs }: { label: string; tabs: readonly (Tab | false)[] }) {
  const [query, setQuery] = useSearchParams();
  const offered = tabs.filter((tab) => tab !== false);
  const chosen = offered.find(({ value }) => value === query.get('tab')) ?? offered[0]!;
  return (
    <div className="grid grid-cols-1 gap-2 wide:gap-3">
      <Tabs
        chips
        label={label}
        tabs={offered}
        value={chosen.value}
        onChange={(tab) =>
          tab !== chosen.value && mayLeave() && setQuery(tab === offered[0]!.value ? {} : { tab })
        }
      >
        <div key={chosen.value}>{chosen.page}</div>
      </Tabs>
    </div>
  );
}
