/*
 * Chooses by `c` in the address: a category opens its counter, an empty or absent one shows a
 * grid. The grid joins the bbps categories, which link back with `?c=`, and the catalogue's tiles,
 * which lead to a page of their own.
 */
import { useSearchParams } from 'react-router';
import type { BbpsCategory, CatalogueCategory } from '../../contract/bills.ts';
import { callApi, callApiCached } from '../frame/api.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { categoryIn, tileOf } from './categories.ts';
import { BbpsCounter } from './counter/BbpsCounter.tsx';
import { CategoryGrid, catalogueTile } from './counter/CategoryGrid.tsx';

function AllCategories() {
  const own = useLoad(() => callApiCached<BbpsCategory[]>('bbps', 'categories', { _quiet: true }));
  // Loaded watches only `own`; as long as the catalogue has no data, its tiles are simply left
  // out.
  const catalogue = useLoad(() => callApi<CatalogueCategory[]>('mkbill', 'categories', { _quiet: true }));
  return (
    <Loaded of={own}>
      {(categories) => (
        <CategoryGrid
          tiles={[
            ...categories.map(({ category, operators }) => ({
              ...tileOf(category),
              to: `?c=${category}`,
              billers: operators,
            })),
            ...(catalogue.data ?? []).map(catalogueTile),
          ]}
        />
      )}
    </Loaded>
  );
}

/** Every kind of bill, and the counter for those whose billers stand among the operators. */
export default function Bills() {
  const category = categoryIn(useSearchParams()[0].get('c') ?? '');
  // The key gives a new category a fresh counter, without the old biller and numbers.
  return category ? <BbpsCounter key={category} category={category} /> : <AllCategories />;
}
