/*
 * Joins number, operator, amount and payment on a single form. Number, amount and the open panel
 * are its own state, while the chosen operator's id belongs to the parent. From these come the
 * quote, the payment and a sale, which ClassicPay receives only when the form is ready. A new
 * number or a hand-picked operator closes the panel and clears the DTH details, so old answers do
 * not stand beside new input.
 */
import { useRef, useState } from 'react';
import { scrollBehavior } from '../../frame/motion.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { PaymentProblem } from '../../paying/PaymentProblem.tsx';
import { PromoBox } from '../../paying/PromoBox.tsx';
import type { Recharged } from '../answers.ts';
import { DthCustomerCard } from '../dth/DthCustomerCard.tsx';
import { useDthInfo } from '../dth/useDthInfo.ts';
import { KINDS, type Kind, planAmount } from '../kinds.ts';
import { useOperators } from '../number/offered-operators.ts';
import { RechargePin } from '../pay/RechargePin.tsx';
import { useRechargePayment } from '../pay/useRechargePayment.ts';
import { useRechargeQuote } from '../pay/useRechargeQuote.ts';
import { ClassicAmount } from './ClassicAmount.tsx';
import { ClassicHeader } from './ClassicHeader.tsx';
import { ClassicNumber } from './ClassicNumber.tsx';
import { ClassicPay } from './ClassicPay.tsx';
import { ClassicPlans, type PanelKind } from './ClassicPlans.tsx';
import { ClassicTools } from './ClassicTools.tsx';
import { IntoView } from './IntoView.tsx';
import { useClassicOperator } from './useClassicOperator.ts';

interface Props {
  kind: Kind;
  /** The chosen operator's id. */
  operator: string;
  onOperator: (operator: string) => void;
  onDone: (result: Recharged) => void;
}

/**
 * DTH IDs vary in length, so four characters are enough; the other kinds need exactly ten. "98765"
 * is therefore complete for DTH and incomplete for a mobile.
 */
const isComplete = (kind: Kind, number: string) =>
  kind === 'DTH' ? number.length >= 4 : number.length === 10;

/** Without a choice of operators nothing else would say why the button stays closed. */
const notOnSale = ({ data, error }: { data: unknown[] | null; error: string }) =>
  error || (data?.length === 0 ? 'Google Play codes are not on sale right now.' : '');

/** Everything on one form, for shops that choose by themselves, and for Google Play codes. */
export function ClassicRecharge({ kind, operator: chosen, onOperator, onDone }: Props) {
  const [number, setNumber] = useState('');
  const [amount, setAmount] = useState('');
  const [panel, setPanel] = useState<PanelKind>();
  const form = useRef<HTMLDivElement>(null);

  const operators = useOperators(kind);
  const list = operators.data ?? [];
  // Google Play shows no operator grid, so a sole operator is taken without a choice. With two or
  // more in the list, the chosen id has to match one of them.
  const only = kind === 'GOOGLEPLAY' && list.length === 1 ? list[0] : undefined;
  // Looked up in the loaded list, so an id that is not in it, or a list still loading, leaves the
  // operator undefined and the parts that depend on it closed.
  const operator = list.find(({ operator_id }) => operator_id === chosen) ?? only;
  // Detection receives onOperator and not choose, so a detected operator does not run the clean-up
  // that follows a choice by hand.
  const detection = useClassicOperator(kind, number, list, onOperator);
  const details = useDthInfo();
  const quote = useRechargeQuote(operator?.operator_id ?? '', amount, number);
  const payment = useRechargePayment(operator, onDone);

  const complete = isComplete(kind, number);
  // An empty amount becomes 0 and unreadable text becomes NaN; neither is above 0, so no sale is
  // built. As a constant, this test also lets TypeScript treat operator as defined where the sale
  // is made.
  const ready = operator !== undefined && complete && Number(amount) > 0;
  const toTop = () => form.current?.scrollIntoView({ behavior: scrollBehavior(), block: 'start' });

  // The parameter is an id and hides the operator object of the outer scope.
  function choose(operator: string) {
    onOperator(operator);
    detection.settle();
    setPanel(undefined);
    details.reset();
  }
  /** What was asked about one customer says nothing about the next. */
  function changeNumber(next: string) {
    // Runs on each change of the number. Operator and amount are kept, so a corrected digit does
    // not cost the shop its other entries.
    setNumber(next);
    setPanel(undefined);
    details.reset();
  }
  // A payment problem is shown twice, at the top and again nearer the button; the lower copy is
  // hidden from screen readers so that it is not read out twice. The key on the panel's IntoView
  // mounts it afresh when plans change to offers, which also sets the retry count back to 0.
  // PromoBox needs an operator and an amount above 0, but not a complete number.
  return (
    <div ref={form} className="grid max-w-[720px] scroll-mt-4 grid-cols-1 gap-3">
      <ClassicHeader kind={kind} balance={payment.balance} />
      <PaymentProblem problem={payment.problem} />
      <ErrorBox msg={kind === 'GOOGLEPLAY' ? notOnSale(operators) : ''} />
      <ClassicNumber
        kind={kind}
        number={number}
        onNumber={changeNumber}
        complete={complete}
        operators={operators}
        operator={operator}
        onOperator={choose}
        detection={detection}
      />
      <ClassicAmount kind={kind} amount={amount} onAmount={setAmount} />
      {kind !== 'GOOGLEPLAY' && (
        <ClassicTools
          kind={kind}
          ready={operator !== undefined && complete}
          details={details}
          onPanel={setPanel}
          onInfo={() => operator && details.loadInfo(number, operator.operator_id)}
          onHeavy={() => operator && details.loadHeavy(number, operator.operator_id)}
        />
      )}
      {details.asked && (
        <IntoView>
          <DthCustomerCard d={details} />
        </IntoView>
      )}
      {payment.problem && (
        <div aria-hidden>
          <PaymentProblem problem={{ ...payment.problem, code: undefined }} still />
        </div>
      )}
      {panel && operator && (
        <IntoView key={panel}>
          <ClassicPlans
            panel={panel}
            kind={kind}
            number={number}
            operator={operator}
            circleCode={detection.found?.circle_code ?? ''}
            onPick={({ rs }) => {
              // The plan's price replaces whatever was typed. The panel then closes and the form
              // scrolls to its start, because the list lies below the amount field.
              setAmount(planAmount(rs));
              setPanel(undefined);
              toTop();
            }}
            onClose={() => setPanel(undefined)}
          />
        </IntoView>
      )}
      <PromoBox
        hidden={!operator || !(Number(amount) > 0)}
        service={kind.toLowerCase()}
        amount={Number(amount)}
        operator={operator?.operator_id}
        number={number}
      />
      <ClassicPay
        sale={ready ? { kind, operator, number, amount } : undefined}
        quote={quote}
        payment={payment}
      />
      {operator && (
        <RechargePin title={KINDS[kind].pinTitle} {...{ payment, kind, operator, number, amount, quote }} />
      )}
    </div>
  );
}
