import { useRef } from 'react';
import { Button } from '../../kit/Button.tsx';
import { Facts } from '../../kit/Facts.tsx';
import { formatMoney } from '../../kit/format.ts';
import { GroupedNumber } from '../../kit/GroupedNumber.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import type { Operator, Quote } from '../answers.ts';
import { KINDS, type Kind } from '../kinds.ts';
import { OperatorLogo } from '../number/OperatorGrid.tsx';
import type { PlanOfferItem } from '../plans/offerFetch.ts';
import { QuoteLine } from './QuoteLine.tsx';
import { Shortage } from './Shortage.tsx';
import { useBalance } from './useBalance.ts';
import { useRechargeQuote } from './useRechargeQuote.ts';

const WORDS = {
  MOBILE: { label: 'Confirm recharge', check: 'number' },
  DTH: { label: 'Confirm DTH recharge', check: 'customer ID' },
};

interface Props {
  open: boolean;
  kind: Exclude<Kind, 'GOOGLEPLAY'>;
  operator: Operator;
  /** What is bought: "Jio prepaid". */
  title: string;
  /** Whose number it is. */
  about: string;
  number: string;
  amount: string;
  item: PlanOfferItem | undefined;
  onConfirm: () => void;
  onClose: () => void;
}

/** The last look before the PIN: for whom, how much, and what the shop pays and earns. */
export function ConfirmSheet({ open, kind, operator, title, about, number, amount, item, ...on }: Props) {
  const quote = useQuoteWhile(open, operator.operator_id, amount);
  return (
    <Sheet
      open={open}
      onClose={on.onClose}
      label={WORDS[kind].label}
      icon={
        <div className="flex min-w-0 items-center gap-2">
          <OperatorLogo operator={operator} size={44} />
          <div className="min-w-0">
            <h2 className="font-semibold text-lg">{title}</h2>
            <p className="text-sm text-soft">{about}</p>
          </div>
        </div>
      }
      footer={
        <>
          {/* Enter goes on; without this it would press the close button. */}
          <Button autoFocus size="large" full onClick={on.onConfirm}>
            Confirm &amp; pay <span className="figures">{formatMoney(quote?.pay ?? amount)}</span>
          </Button>
          <Button kind="quiet" full onClick={on.onClose} className="mt-1">
            Change amount
          </Button>
        </>
      }
    >
      <Purchase kind={kind} operator={operator} number={number} amount={amount} item={item} quote={quote} />
    </Sheet>
  );
}

interface PurchaseProps extends Pick<Props, 'kind' | 'operator' | 'number' | 'amount' | 'item'> {
  quote: Quote | undefined;
}

/** Stands only in an open sheet, so that the balance is asked each time: money may have come in between. */
function Purchase({ kind, operator, number, amount, item, quote }: PurchaseProps) {
  const { balance } = useBalance();
  return (
    <>
      <div className="text-center">
        <p className="figures font-semibold text-5xl">₹{Number(amount).toLocaleString('en-IN')}</p>
        <QuoteLine quote={quote} />
        <Shortage quote={quote} balance={balance} />
      </div>
      {item && (
        <div className="mt-3 rounded-field bg-sunk px-3.5 py-2.5 text-dense">
          <b className="font-semibold">{item.validity ? `Validity: ${item.validity}` : 'Selected plan'}</b>
          <p className="text-soft">{[item.title, item.desc].filter(Boolean).join(' - ')}</p>
        </div>
      )}
      <div className="mt-1.5">
        <Facts
          rows={[
            ['Operator', operator.operator_name],
            [KINDS[kind].number, <GroupedNumber key="number" number={number} />],
            ['Wallet balance', balance === undefined ? '-' : formatMoney(balance)],
          ]}
        />
      </div>
      <p className="mt-1 text-faint text-sm">
        Check the {WORDS[kind].check}, operator and amount. A recharge cannot be taken back.
      </p>
    </>
  );
}

/** Asked only while the sheet is open, and kept for the moment in which it goes away. */
function useQuoteWhile(open: boolean, operator: string, amount: string) {
  const shown = useRef<Quote>(undefined);
  const quote = useRechargeQuote(open ? operator : '', amount);
  if (open) shown.current = quote;
  return shown.current;
}
