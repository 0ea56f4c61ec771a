/*
 * Lists reported shop sales for the office and lets it settle the ones still open. useList loads
 * rows from shop_txns by the chosen filters and OfficeList draws them, while a sale with credited
 * 0 gets a Manage button that opens it by id. The opened sale shows buttons built from choicesFor,
 * and pressing one puts its question through list.ask. The answer then runs shop_txn_set through
 * change, with the sale's id and the chosen deed.
 */
import { CONFIRMED_STATUSES } from '../../../contract/shop.ts';
import { type DeskSale, MOST_SALES_LISTED } from '../../../contract/shop-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { CsvButton } from '../../office/CsvButton.tsx';
import type { Decision } from '../../office/DecisionSheet.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { useList } from '../../office/useList.ts';
import { type Desk, read } from './desk.ts';
import { SALE_COLUMNS, SaleFacts, SaleState, saleNote, salesFile } from './saleColumns.tsx';

const RANGES = [
  { value: '', label: 'All' },
  { value: 'waiting', label: 'Waiting' },
  { value: 'unmatched', label: 'No customer' },
];

/**
 * A question without its title and run, since SalesTab adds both once it knows the sale; what is
 * the word sent as do.
 */
type Choice = Omit<Decision, 'run' | 'title'> & { what: string };

/** What the office can do with a sale. Nothing, once it is settled. */
function choicesFor({ credited, username, status, commission, campaign_name }: DeskSale): Choice[] {
  if (credited !== 0) return [];
  const assign = {
    what: 'assign',
    action: 'Give to this customer',
    question: `Whose sale at ${campaign_name} is this?`,
    effect: 'He and his team are then paid for it by the usual rules.',
    fields: [{ name: 'username', label: 'Customer user id', least: 1 }],
  };
  const pay = {
    what: 'pay',
    action: 'Pay now',
    question: `Pay the cashback to ${username} now?`,
    effect: 'He and his team get their shares at once, without the hold. A payment is never taken back.',
  };
  const skip = {
    what: 'skip',
    action: 'Skip (do not pay)',
    question: 'Never pay this sale?',
    effect: 'Nobody gets anything for it, whatever the store says later.',
    danger: true,
  };
  // With no customer there is nobody to pay, so such a sale can only be given to somebody or
  // skipped.
  if (!username) return [assign, skip];
  // Paying needs both a confirmed status and a commission above zero. The commission is text or
  // null: "12.50" gives pay and skip, while null becomes 0 and leaves skip alone.
  return CONFIRMED_STATUSES.includes(status) && Number(commission) > 0 ? [pay, skip] : [skip];
}

export function SalesTab({ change }: Desk) {
  const list = useList({
    filters: { only: '', status: '', q: '' },
    load: (filter) => read<DeskSale[]>('shop_txns', filter),
    limit: MOST_SALES_LISTED,
    // Asks for one sale by its id, without the list's filters; an empty answer gives undefined.
    find: async (id) => (await read<DeskSale[]>('shop_txns', { id }))[0],
  });
  const buttons = (sale: DeskSale) =>
    choicesFor(sale).map(({ what, ...choice }) => (
      <Button
        key={what}
        kind={choice.danger ? 'danger' : 'main'}
        onClick={() =>
          list.ask({
            ...choice,
            title: `${sale.campaign_name}, ${sale.order_ref || `sale ${sale.id}`}`,
            // typed carries the form's answers, such as the username that assign asks for.
            run: (typed) => change('shop_txn_set', { id: sale.id, do: what, ...typed }),
          })
        }
      >
        {choice.action}
      </Button>
    ));
  return (
    <OfficeList
      label="Sales"
      of={list}
      empty="No sales found."
      tabs={{ key: 'only', options: RANGES }}
      search={{ key: 'q', placeholder: 'Search customer id, shop or order', live: true }}
      filters={[
        {
          kind: 'select',
          key: 'status',
          label: 'Status',
          any: 'Any status',
          options: ['pending', 'validated', 'payable', 'paid', 'rejected'],
        },
      ]}
      tools={
        <CsvButton
          name="shop-sales.csv"
          disabled={!list.rows?.length}
          text={() => salesFile(list.rows ?? [])}
        />
      }
      columns={SALE_COLUMNS}
      actions={(sale) =>
        sale.credited === 0 && (
          <Button kind="plain" size="small" onClick={() => list.open(String(sale.id))}>
            Manage
          </Button>
        )
      }
      story={(sale) => ({
        title: sale.campaign_name,
        note: (
          <>
            <SaleState {...sale} /> {saleNote(sale)}
          </>
        ),
        body: <SaleFacts {...sale} />,
        foot: sale.credited === 0 && <div className="grid gap-2">{buttons(sale)}</div>,
      })}
    />
  );
}
