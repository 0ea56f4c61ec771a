/*
 * Asks for the stores of one search and adds further pages below on request. The first page loads
 * by itself and decides between spinner, error, empty notice and list; later ones are kept apart
 * in `later`, so an error there leaves the list standing.
 */
import { SearchX } from 'lucide-react';
import { useState } from 'react';
import type { Store } from '../../../contract/shop.ts';
import { callApiEnvelope } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { LoadingBlock } from '../../kit/Spinner.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useAnswer } from '../../kit/useAnswer.ts';
import { StoreCard } from './StoreCard.tsx';

type Page = { stores: Store[]; more: boolean };

/** The stores of one search, a page at a time. Another search is another piece: give it a key. */
export function FoundStores({ wanted }: { wanted: { q: string; category: string; svc: string } }) {
  // Pages count from 1. Anything but a plain `true` in `more` means that this was the last one.
  async function ask(page: number): Promise<Page> {
    const { results, more } = await callApiEnvelope('shop', 'shops', { ...wanted, page, _quiet: true });
    return { stores: results as Store[], more: more === true };
  }
  // Typed text waits 350 ms, since every new letter makes another search. A category or group
  // alone is asked for at once.
  const first = useAnswer('first', () => ask(1), wanted.q ? 350 : 0);
  const [later, setLater] = useState<Page[]>([]);
  const next = useAction();

  if (first.busy) return <LoadingBlock />;
  if (!first.data) return <ErrorBox msg={first.error} />;
  if (first.data.stores.length === 0) return <EmptyState icon={SearchX} title="No store found." />;
  const pages = [first.data, ...later];
  // With the first page and one later page on screen, this asks for page 3. A page is added only
  // once it has come, so after a failure the next press asks for the same number again.
  const showMore = () => next.run(async () => setLater([...later, await ask(pages.length + 1)]));
  return (
    <>
      <div className="grid grid-cols-2 gap-2.5 wide:grid-cols-[repeat(auto-fill,minmax(164px,1fr))]">
        {pages.map(({ stores }) => stores.map((store) => <StoreCard key={store.id} store={store} />))}
      </div>
      <ErrorBox msg={next.err} />
      {pages.at(-1)!.more && (
        <Button kind="plain" className="mx-auto" busy={next.busy} onClick={showMore}>
          Show more stores
        </Button>
      )}
    </>
  );
}
