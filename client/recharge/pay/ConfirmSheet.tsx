/*
 * Shows the purchase once more and leads on to payment. The open state, the amount and the chosen
 * plan live in `purchase`; the price comes from `quote`, and `usePayMethods` says whether a
 * gateway is used. With a gateway the footer holds its button, otherwise the wallet button, which
 * closes the sheet and starts the payment. Either is disabled while the quote says the number was
 * just recharged.
 */
import { Button } from '../../kit/Button.tsx';
import { Facts } from '../../kit/Facts.tsx';
import { formatMoney, wholeRupees } from '../../kit/format.ts';
import { GroupedNumber } from '../../kit/GroupedNumber.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { PayButton } from '../../paying/PayButton.tsx';
import { PromoEntry } from '../../paying/PromoBox.tsx';
import { QuoteLine } from '../../paying/QuoteLine.tsx';
import type { Promo } from '../../paying/usePromo.ts';
import type { Operator } from '../answers.ts';
import { GatewayButton } from '../at-gateway/GatewayButton.tsx';
import { PayWithChooser } from '../at-gateway/PayWithChooser.tsx';
import { usePayMethods } from '../at-gateway/usePayMethods.ts';
import { KINDS, type Kind } from '../kinds.ts';
import { OperatorLogo } from '../number/OperatorGrid.tsx';
import { RepeatNote } from './RepeatNote.tsx';
import type { usePurchase } from './usePurchase.ts';
import type { RechargeQuote } from './useRechargeQuote.ts';

/**
 * Has an entry for each kind the sheet accepts; a new kind needs its words here, or the lookup of
 * `label` would fail.
 */
const WORDS = {
  MOBILE: { label: 'Confirm recharge', check: 'number' },
  DTH: { label: 'Confirm DTH recharge', check: 'customer ID' },
};

interface Props {
  /**
   * Google Play is left out because WORDS has no entry for it.
   */
  kind: Exclude<Kind, 'GOOGLEPLAY'>;
  operator: Operator;
  /** What is bought: "Jio prepaid". */
  title: string;
  /** Whose number it is. */
  about: string;
  number: string;
  /**
   * Closing only hides the sheet: the amount and the plan stay in `purchase`, so "Change amount"
   * returns to what was entered.
   */
  purchase: ReturnType<typeof usePurchase>;
  /**
   * Undefined while no price is known. The wallet button then shows the full amount and can still
   * be pressed. With an amount of 199 and a quote to pay 193, the button says 193 while the large
   * figure stays 199.
   */
  quote: RechargeQuote | undefined;
  promo: Promo;
}

/** The last look before the PIN: for whom, how much, and what the shop pays and earns. */
export function ConfirmSheet({ kind, operator, title, about, number, purchase, quote, promo }: Props) {
  const { amount, item, payment } = purchase;
  // Gets the open state as well as operator and amount, because this component stays mounted while
  // the sheet is closed.
  const ways = usePayMethods(operator.operator_id, amount, purchase.confirming);
  // When set, the quote line receives the full amount as `pay` in place of the wallet price: 199
  // and not 193 in the example above. The balance row is a separate matter: it goes by whether
  // `methods` is empty, and shows "-" until the balance is known.
  const { gateway } = ways;
  return (
    <Sheet
      open={purchase.confirming}
      onClose={purchase.close}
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
          {gateway ? (
            <GatewayButton
              {...{ gateway, payment }}
              sale={{ kind, operator, number, amount }}
              disabled={quote?.repeated}
              onStart={purchase.close}
            />
          ) : (
            // Enter goes on; without this it would press the close button.
            <PayButton
              autoFocus
              payment={payment}
              debit={quote?.pay}
              disabled={quote?.repeated}
              onClick={purchase.pay}
            >
              Confirm &amp; pay <span className="figures">{formatMoney(quote?.pay ?? amount)}</span>
            </PayButton>
          )}
          <Button kind="quiet" full onClick={purchase.close} className="mt-1">
            Change amount
          </Button>
        </>
      }
    >
      <div className="text-center">
        <p className="figures font-semibold text-5xl">{wholeRupees(Number(amount))}</p>
        <QuoteLine quote={gateway && quote ? { ...quote, pay: amount } : quote} />
      </div>
      <div className="mt-2 empty:hidden">
        <RepeatNote quote={quote} />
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
            // Where there is a choice below, that says it.
            [
              'Wallet balance',
              ways.methods.length === 0 &&
                (payment.balance === undefined ? '-' : formatMoney(payment.balance)),
            ],
          ]}
        />
      </div>
      <div className="grid grid-cols-1 gap-3">
        <PayWithChooser of={ways} balance={payment.balance} />
        <PromoEntry promo={promo} />
      </div>
      <p className="mt-2 text-faint text-sm">
        Check the {WORDS[kind].check}, operator and amount. A recharge cannot be taken back.
      </p>
    </Sheet>
  );
}
