/*
 * Shows the catalogue's categories as a grid, or the counter of the one that `c` names in the
 * address. The name is used as it stands, without aliases or a change of case.
 */
import { useSearchParams } from 'react-router';
import type { CatalogueCategory } from '../../contract/bills.ts';
import { callApiEnvelope } from '../frame/api.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { CatalogueCounter } from './counter/CatalogueCounter.tsx';
import { CategoryGrid, catalogueTile } from './counter/CategoryGrid.tsx';

function Categories() {
  // The whole envelope is needed, as the message beside the results becomes the text of an empty
  // grid.
  const answer = useLoad(() => callApiEnvelope('mkbill', 'categories', { _quiet: true }));
  return (
    <Loaded of={answer}>
      {({ results, message }) => (
        <CategoryGrid
          tiles={((results ?? []) as CatalogueCategory[]).map(catalogueTile)}
          // A closed catalogue says why it has nothing.
          empty={message === 'Successfully' ? undefined : message}
        />
      )}
    </Loaded>
  );
}

/** The bills of the catalogue. */
export default function MkBills() {
  const category = useSearchParams()[0].get('c');
  return category ? <CatalogueCounter key={category} category={category} /> : <Categories />;
}
