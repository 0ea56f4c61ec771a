/*
 * Shows either the customer's gift card orders or a single one of them, and the address decides
 * which. Opening a row writes its order id into the address, which makes this component ask for
 * that order; closing puts the usual address back. An opened order therefore survives a reload of
 * the page and can be reached by a link.
 */
import { ChevronLeft } from 'lucide-react';
import type { GiftOrderView } from '../../../contract/gifts.ts';
import { callApi } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { ALWAYS } from '../../kit/dates.ts';
import { Loaded } from '../../kit/Loaded.tsx';
import { ErrorBox, WarningBox } from '../../kit/MessageBox.tsx';
import { SkeletonRows } from '../../kit/Skeleton.tsx';
import { LoadingBlock } from '../../kit/Spinner.tsx';
import { useAddress } from '../../kit/useAddress.ts';
import { useAnswer } from '../../kit/useAnswer.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { RecordList } from '../../lists/RecordList.tsx';
import { askOrder, GiftOrderCard } from './GiftOrderCard.tsx';
import { giftColumns, giftLook, withCardPages } from './giftColumns.tsx';

/**
 * Holds the address values for the plain list, where no order is opened. Closing an order passes
 * this same object.
 */
const USUAL = { open: '' };

/** The service gives no more at once. */
const MOST = 300;

export function GiftOrders() {
  const [{ open }, change] = useAddress(USUAL);
  // Bound to the id in the address, so the question follows whatever order is named there.
  const opened = useAnswer(open, () => askOrder(open));
  const close = () => change(USUAL, { aside: true });
  // Comes before both views, so neither the list nor an earlier order is seen while the answer is
  // awaited.
  if (opened.busy) return <LoadingBlock />;
  // If the order cannot be read, the error stands above the list rather than in place of it. The
  // key on the order card matters: the card keeps its own copy of the order, and without a new
  // mount it would go on showing the one opened before.
  return (
    <div className="grid grid-cols-1 gap-3">
      <ErrorBox msg={opened.error} />
      {opened.data ? (
        <>
          <Button kind="quiet" size="small" icon={ChevronLeft} className="justify-self-start" onClick={close}>
            My orders
          </Button>
          <GiftOrderCard key={open} order={opened.data} onDone={close} />
        </>
      ) : (
        <History onOpen={(order_id) => change({ open: order_id })} />
      )}
    </div>
  );
}

/**
 * Mounted only while no order is shown, so its request is not made for an order opened directly,
 * and going back to the list loads it afresh.
 */
function History({ onOpen }: { onOpen: (order_id: string) => void }) {
  // Up to today by the service's clock: a phone that is days behind would miss the newest.
  const orders = useLoad(() =>
    callApi<GiftOrderView[]>('gift', 'history', { from_date: ALWAYS, limit: MOST, _quiet: true }),
  );
  // The warning already appears at exactly 300 rows, because a full answer cannot tell whether
  // more exist. The rows get their share pages just before they are listed.
  return (
    <Loaded of={orders} waiting={<SkeletonRows />}>
      {(rows) => (
        <div className="grid grid-cols-1 gap-3">
          {rows.length >= MOST && (
            <WarningBox>Only the newest {MOST} are shown. The others are in your history.</WarningBox>
          )}
          <RecordList
            cards
            cols={giftColumns}
            look={giftLook}
            rows={withCardPages(rows)}
            empty="No gift card orders yet"
            actions={({ order_id, status }) => (
              <Button kind="plain" size="small" onClick={() => onOpen(String(order_id))}>
                {status === 'success' ? 'View card' : 'Open'}
              </Button>
            )}
          />
        </div>
      )}
    </Loaded>
  );
}
