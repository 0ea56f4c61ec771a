/*
 * Leads from the billers of one category through the account fields to a fetched bill and its
 * payment. The chosen biller and the typed text live here; the bill, the amount and the payment
 * live in `useBill`, whose state is handed to the form and the card. A change of biller or text
 * drops the bill, so the bill on display belongs to the fields above it. Once the payment has a
 * result, the outcome replaces the whole counter.
 */
import { useState } from 'react';
import type { BbpsBill, BbpsBiller } from '../../../contract/bills.ts';
import { callApi, callApiCached } from '../../frame/api.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Facts } from '../../kit/Facts.tsx';
import { dateText, formatMoney } from '../../kit/format.ts';
import { keyToWords } from '../../kit/json.ts';
import { Loaded } from '../../kit/Loaded.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { PromoBox } from '../../paying/PromoBox.tsx';
import { tileOf } from '../categories.ts';
import { allowed, BillCard, BillProblem, isPayable } from './BillCard.tsx';
import { BillOutcome } from './BillOutcome.tsx';
import { AccountForm, AS_TYPED, asNumbers, BillerList, Counter } from './Counter.tsx';
import { type BillState, useBill } from './useBill.ts';

/** The card shows these in places of their own. */
const SHOWN_APART = /^(amount|customer_?name|amountOptions|due_?date|fixed)$/i;

/**
 * Empty strings are skipped, and so are objects, with null among them because its `typeof` is
 * "object". The cut to eight comes after the filter, so skipped keys take up no place.
 */
const detailsOf = ({ bill }: BbpsBill) =>
  Object.entries(bill)
    .filter(([key, value]) => !SHOWN_APART.test(key) && value !== '' && typeof value !== 'object')
    .slice(0, 8)
    .map(([key, value]) => [keyToWords(key), /date/i.test(key) ? dateText(value) : String(value)] as const);

function FetchedBill({ of, bill, operator }: { of: BillState; bill: BbpsBill; operator?: string }) {
  // A bill of 500 with 200 typed leaves 300, and the badge says so. An empty amount counts as 0
  // and would leave the whole 500, which is why the badge also asks for a typed amount above 0.
  const rest = Number(bill.amount) - Number(of.amount);
  return (
    <BillCard
      of={of}
      bill={bill}
      biller={bill.operator_name}
      pays={['bbps', 'pay_bill']}
      details={
        <div className="text-dense">
          <Facts rows={detailsOf(bill)} />
        </div>
      }
      hint={
        <>
          You can pay {Number(bill.amount) > 0 && 'part of the bill: '}
          {allowed(bill)}.{' '}
          {Number(of.amount) > 0 && rest > 0 && (
            <Badge tone="wait">Part payment · {formatMoney(rest)} stays due</Badge>
          )}
        </>
      }
    >
      <PromoBox
        hidden={!isPayable(bill, of.amount)}
        service="bills"
        amount={Number(of.amount)}
        operator={operator}
        number={bill.account_no}
      />
    </BillCard>
  );
}

/** From the choice of a biller to the receipt. */
export function BbpsCounter({ category }: { category: string }) {
  const { name, ...look } = tileOf(category);
  // The whole category is loaded, and the search narrows it in the browser.
  const billers = useLoad(() => callApiCached<BbpsBiller[]>('bbps', 'operators', { category }));
  const [search, setSearch] = useState('');
  const [biller, setBiller] = useState<BbpsBiller>();
  const [typed, setTyped] = useState<Record<string, string>>({});
  const state = useBill<BbpsBill>('History');
  const { bill, payment } = state;

  // Without an argument it leads back to the list. The typed text must go too: every biller has an
  // `account_no` field, and the old number would stand in the new biller's form.
  function choose(next?: BbpsBiller) {
    setBiller(next);
    setTyped({});
    state.drop();
  }
  if (payment.result) return <BillOutcome result={payment.result} onNext={() => choose()} />;

  // The keys are also the parameter names that `fetch_bill` receives. The account number comes
  // first and so gets the focus.
  const fields = biller
    ? [{ key: 'account_no', label: biller.account_label || 'Account number' }, ...biller.extra_fields]
    : [];
  // An empty search is part of every name, so it keeps the full list.
  const wanted = search.trim().toLowerCase();
  return (
    <Counter
      title={name}
      below={
        bill ? (
          <FetchedBill of={state} bill={bill} operator={biller?.operator_id} />
        ) : (
          <BillProblem of={state} />
        )
      }
    >
      {biller ? (
        <AccountForm
          biller={biller.operator_name}
          onChange={() => choose()}
          of={state}
          ready={fields.every(({ key }) => typed[key]?.trim())}
          action="Fetch bill"
          onFetch={() =>
            state.fetch(() =>
              callApi('bbps', 'fetch_bill', {
                ...asNumbers(typed),
                operator_id: biller.operator_id,
                _quiet: true,
              }),
            )
          }
        >
          {fields.map(({ key, label }, at) => (
            <TextField
              key={key}
              {...AS_TYPED}
              autoFocus={at === 0}
              label={label}
              value={typed[key] ?? ''}
              onChange={(text) => {
                setTyped({ ...typed, [key]: text });
                // This also moves the turn in `useBill` on, so a bill still on its way for the old
                // text is ignored when it arrives.
                state.drop();
              }}
            />
          ))}
        </AccountForm>
      ) : (
        <>
          <SearchField placeholder="Search your biller" value={search} onChange={setSearch} />
          <Loaded of={billers}>
            {(all) => (
              <BillerList
                billers={all.filter(({ operator_name }) => operator_name.toLowerCase().includes(wanted))}
                nameOf={({ operator_name }) => operator_name}
                look={look}
                empty="No biller found."
                onChoose={choose}
              />
            )}
          </Loaded>
        </>
      )}
    </Counter>
  );
}
