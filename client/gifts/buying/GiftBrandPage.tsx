/*
 * Takes a buyer from a brand's id to a bought gift card. The outer page loads the brand and
 * meanwhile shows what the catalogue list already knows of it; once the detail is there, an inner
 * component takes over and holds the basket and the payment. The amount card, the buy bar and the
 * pay dialog all work on that one basket, so they show the same quote and send the same order.
 * When the payment has a result, the order's card replaces the whole page.
 */
import { ChevronLeft } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { Link, useNavigate } from 'react-router';
import type { GiftBrandDetail, GiftBrandSummary, GiftOrderView } from '../../../contract/gifts.ts';
import { callApi } from '../../frame/api.ts';
import { scrollBehavior } from '../../frame/motion.ts';
import { Badge } from '../../kit/Badge.tsx';
import { ErrorState } from '../../kit/ErrorState.tsx';
import { formatMoney } from '../../kit/format.ts';
import { Skeleton } from '../../kit/Skeleton.tsx';
import { PayDialog } from '../../paying/PayDialog.tsx';
import { PaymentProblem } from '../../paying/PaymentProblem.tsx';
import { buying } from '../../paying/purchase.ts';
import { usePayment } from '../../paying/usePayment.ts';
import { usePrices } from '../../paying/usePrices.ts';
import { BrandArt } from '../BrandArt.tsx';
import { GiftOrderCard } from '../orders/GiftOrderCard.tsx';
import { BrandTiles, RateBadge } from '../shelf/GiftBrandTile.tsx';
import { Shelf } from '../shelf/Shelf.tsx';
import { brandDetail, useGiftBrands } from '../shelf/useGiftBrands.ts';
import { categoryEmoji, categoryName } from '../words.ts';
import { AmountCard } from './AmountCard.tsx';
import { BrandFacts, BrandTexts } from './BrandTexts.tsx';
import { BuyBar } from './BuyBar.tsx';
import { useBasket } from './useBasket.ts';

const CATALOGUE = '/user/giftcards';
const LINK = 'reach font-medium text-brand';
const COLUMNS = 'grid grid-cols-1 items-start gap-3 wide:grid-cols-2';

/**
 * Encoded, so that a space or an ampersand in the category cannot break the query apart.
 */
const shelfOf = (category: string) => `${CATALOGUE}?cat=${encodeURIComponent(category)}`;

export function GiftBrandPage({ id }: { id: string }) {
  const { list } = useGiftBrands();
  const { data: brand, error, reload } = usePrices(() => brandDetail(id), [id]);
  // Runs once for each mount. GiftCards keys this page by id, so moving from one brand to another
  // starts at the top again.
  useEffect(() => void scrollTo({ top: 0 }), []);
  if (brand) return <Buying brand={brand} others={list ?? []} />;
  // Undefined while the list is loading or when it does not hold this id; the heading then gives
  // way to a grey block and the breadcrumb ends at the catalogue.
  const listed = list?.find((one) => one.id === id);
  return (
    <div className="grid grid-cols-1 gap-3">
      <WayBack brand={listed} />
      {error ? (
        <ErrorState msg={error} onRetry={reload} />
      ) : (
        <div role="status" aria-label="Loading" className={COLUMNS}>
          {listed ? <Head brand={listed} art={listed.logo} /> : <Skeleton className="h-64" />}
          <Skeleton className="h-40" />
        </div>
      )}
    </div>
  );
}

/**
 * Grows with what is known: the catalogue link stands alone without a brand, and the category's
 * link is left out for a brand that has none.
 */
function WayBack({ brand }: { brand: GiftBrandSummary | undefined }) {
  const category = brand?.cats[0];
  return (
    <nav aria-label="Breadcrumb" className="flex items-center gap-2 whitespace-nowrap text-dense text-soft">
      <Link to={CATALOGUE} className={`${LINK} flex items-center`}>
        <ChevronLeft aria-hidden className="size-4" />
        Gift cards
      </Link>
      {category && (
        <>
          /
          <Link to={shelfOf(category)} className={LINK}>
            {categoryName(category)}
          </Link>
        </>
      )}
      {brand && (
        <>
          /<span className="truncate">{brand.title}</span>
        </>
      )}
    </nav>
  );
}

/** Low on a phone, so that the amounts are in sight at once. */
function Head({ brand, art }: { brand: GiftBrandSummary; art: string }) {
  const [category] = brand.cats;
  return (
    <header className="flex items-center gap-3 rounded-card bg-card p-3 shadow-card wide:flex-col wide:items-stretch">
      <BrandArt
        title={brand.title}
        logo={art}
        mark={brand.mark}
        className="aspect-[8/5] w-32 rounded-field wide:w-full"
      />
      <div className="grid min-w-0 justify-items-start gap-1">
        <h2 className="font-semibold text-lg wide:text-2xl">{brand.title} gift card</h2>
        <p className="flex flex-wrap gap-1.5">
          <RateBadge of={brand} />
          {category && (
            <Badge>
              {categoryEmoji(category)} {categoryName(category)}
            </Badge>
          )}
        </p>
        <p className="dotted text-soft text-xs">
          <span>Instant delivery</span>
          <span>Safe and secure</span>
        </p>
      </div>
    </header>
  );
}

/**
 * Mounted only once the brand's detail is in, so the basket and payment hooks can count on it and
 * the outer page needs no state for them.
 */
function Buying({ brand, others }: { brand: GiftBrandDetail; others: GiftBrandSummary[] }) {
  const navigate = useNavigate();
  const basket = useBasket(brand.id);
  const amounts = useRef<HTMLElement>(null);
  const showAmounts = () =>
    void amounts.current?.scrollIntoView({ block: 'center', behavior: scrollBehavior() });
  const payment = usePayment<GiftOrderView>({
    thing: 'order',
    lookIn: 'My orders',
    failedInForm: true,
    // Only money that was returned ends the attempt, so only then does the basket take a new
    // request id. In other cases the id stays, and a further try counts as the same purchase
    // instead of a second one. The scroll brings the amount card into view, as the problem is
    // shown inside it.
    onProblem({ money }) {
      if (money === 'returned') basket.renew();
      showAmounts();
    },
  });
  // Stands after the hooks, since React needs them called in the same order on every render.
  if (payment.result)
    return <GiftOrderCard order={payment.result.order} onDone={() => navigate(CATALOGUE)} />;

  const [category] = brand.cats;
  // Compares first categories only and keeps at most 12. For a brand without a category this would
  // match others without one, which is why the shelf below also asks for a category.
  const alike = others.filter(({ id, cats }) => id !== brand.id && cats[0] === category).slice(0, 12);
  const choose = () => {
    showAmounts();
    // A plain focus would make the browser jump to the control and cut across the scroll just
    // begun. The first input or button in the card is taken, so this works for typed and for fixed
    // amounts.
    amounts.current?.querySelector<HTMLElement>('input, button')?.focus({ preventScroll: true });
  };
  return (
    <div className="grid grid-cols-1 gap-3">
      <WayBack brand={brand} />
      <div className={COLUMNS}>
        <Head brand={brand} art={brand.art} />
        <div className="grid grid-cols-1 gap-3">
          <AmountCard ref={amounts} brand={brand} basket={basket}>
            <PaymentProblem problem={payment.problem} />
          </AmountCard>
          <BrandFacts brand={brand} />
        </div>
      </div>
      <BrandTexts brand={brand} />
      {category && alike.length > 0 && (
        <Shelf
          title={`More ${categoryName(category).toLowerCase()} gift cards`}
          note={
            <Link to={shelfOf(category)} className={LINK}>
              See all
            </Link>
          }
        >
          <BrandTiles brands={alike} />
        </Shelf>
      )}
      <BuyBar brand={brand} basket={basket} payment={payment} onChoose={choose} />
      <PayDialog
        payment={payment}
        send={buying('gift', 'buy', basket.order)}
        soldIn={{
          module: 'gift',
          // A row is compared by the brand's title, not by its id, so the title must be spelled
          // the same in both.
          mayBe: (row) => row.brand === brand.title,
          order: ({ order_id }) => callApi('gift', 'order', { order_id, _quiet: true }),
        }}
        title="Confirm gift card"
        amount={basket.quote?.pay}
        lines={[
          ['Gift card', `${brand.title} × ${basket.cards}`],
          ['Value', formatMoney(basket.face)],
        ]}
        busyTitle="Getting your gift card"
        busyNote="This can take up to a minute. Please do not close or press back."
      />
    </div>
  );
}
