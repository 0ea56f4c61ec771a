/*
 * Leads from the search for a catalogue biller through that biller's own form to the bill and its
 * payment. `BillerSearch` finds the biller and loads the form; the counter then keeps the form and
 * the typed values and leaves the bill, the amount and the payment to `useBill`. Opening a form,
 * leaving it or typing in it drops whatever was fetched for the earlier values.
 */
import { useState } from 'react';
import type { BillerForm, CatalogueBill } from '../../../contract/bills.ts';
import { callApi } from '../../frame/api.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useAnswer } from '../../kit/useAnswer.ts';
import { ANY_BILL } from '../categories.ts';
import { allowed, BillCard, BillProblem } from './BillCard.tsx';
import { BillOutcome } from './BillOutcome.tsx';
import { AccountForm, AS_TYPED, asNumbers, BillerList, Counter } from './Counter.tsx';
import { ListField } from './ListField.tsx';
import { type BillState, useBill } from './useBill.ts';

/**
 * The search yields just these two; the fields come with the full form once a biller is chosen.
 */
type Named = Pick<BillerForm, 'id' | 'name'>;

function BillerSearch({ category, onOpen }: { category: string; onOpen: (form: BillerForm) => void }) {
  const [search, setSearch] = useState('');
  // Trimmed here so that spaces alone count as no search, in the request as in the hint about
  // three letters.
  const q = search.trim();
  const found = useAnswer(
    `of ${q}`,
    () => callApi<Named[]>('mkbill', 'billers', { category, q }),
    q ? 350 : 0,
  );
  // This covers the second call, which loads the chosen biller's form. The list is disabled while
  // it is busy, so that no other biller is picked before the form opens.
  const { err, busy, run } = useAction();
  return (
    <>
      <SearchField placeholder="Search your biller (3+ letters)" value={search} onChange={setSearch} />
      <ErrorBox msg={err || found.error} />
      {!found.error && (
        <BillerList
          billers={found.data}
          nameOf={({ name }) => name}
          look={ANY_BILL}
          empty={q.length < 3 ? 'Type the first 3 letters of the name to search.' : 'No biller found.'}
          disabled={busy}
          onChoose={({ id }) => run(async () => onOpen(await callApi<BillerForm>('mkbill', 'form', { id })))}
        />
      )}
    </>
  );
}

/**
 * Where `fetched` is false the card leaves out the bill amount and the due date, but still takes
 * an amount within the allowed range.
 */
const FetchedBill = ({ of, bill }: { of: BillState; bill: CatalogueBill }) => (
  <BillCard
    of={of}
    bill={bill}
    biller={bill.biller}
    fetched={bill.fetched}
    pays={['mkbill', 'pay']}
    hint={`Allowed: ${allowed(bill)}.`}
  />
);

/** From the search for a biller of the catalogue to the receipt. */
export function CatalogueCounter({ category }: { category: string }) {
  // This alone decides between the search and the form: without a form, no biller is chosen.
  const [form, setForm] = useState<BillerForm>();
  // Keyed by the field's own number `i`, not by its place in the form.
  const [values, setValues] = useState<Record<number, string>>({});
  const state = useBill<CatalogueBill>('your wallet’s history');
  const { bill, payment } = state;

  // Without an argument it leads back to the search. The values are cleared because two billers
  // may use the same field numbers, and an old value would then fill a field of the new form.
  function open(next?: BillerForm) {
    setForm(next);
    setValues({});
    state.drop();
  }
  if (payment.result) return <BillOutcome result={payment.result} onNext={() => open()} />;

  return (
    <Counter
      title={category}
      below={bill ? <FetchedBill of={state} bill={bill} /> : <BillProblem of={state} />}
    >
      {form ? (
        <AccountForm
          biller={form.name}
          onChange={() => open()}
          of={state}
          ready={form.fields.every(({ i, optional }) => optional || values[i]?.trim())}
          action={form.fetch ? 'Fetch bill' : 'Continue'}
          onFetch={() =>
            state.fetch(() =>
              callApi('mkbill', 'fetch', { id: form.id, values: asNumbers(values), _quiet: true }),
            )
          }
        >
          {form.note && <p className="text-sm text-soft">{form.note}</p>}
          {form.fields.map(({ i, label, optional, list, hint }, at) => {
            // Common to both kinds of field. A list field also gets the biller and the field
            // number, which it needs to ask for its items.
            const field = {
              label: optional ? `${label} (optional)` : label,
              value: values[i] ?? '',
              onChange(text: string) {
                setValues({ ...values, [i]: text });
                // Optional fields drop the bill as well, since their values are sent with the
                // fetch too.
                state.drop();
              },
            };
            return list ? (
              <ListField key={i} {...field} biller={form.id} field={i} />
            ) : (
              <TextField key={i} {...field} {...AS_TYPED} autoFocus={at === 0} placeholder={hint} />
            );
          })}
        </AccountForm>
      ) : (
        <BillerSearch category={category} onOpen={open} />
      )}
    </Counter>
  );
}
