import { useRef, useState } from 'react';
import { scrollBehavior } from '../../frame/motion.ts';
import { Button } from '../../kit/Button.tsx';
import { cx } from '../../kit/cx.ts';
import { formatMoney } from '../../kit/format.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import type { RechargeResult } from '../answers.ts';
import { DthCustomerCard } from '../dth/DthCustomerCard.tsx';
import { useDthInfo } from '../dth/useDthInfo.ts';
import { KINDS, type Kind, wholeRupees } from '../kinds.ts';
import { useOperators } from '../number/offered-operators.ts';
import { QuoteLine } from '../pay/QuoteLine.tsx';
import { RechargePin } from '../pay/RechargePin.tsx';
import { Shortage } from '../pay/Shortage.tsx';
import { useRechargeQuote } from '../pay/useRechargeQuote.ts';
import { ClassicAmount } from './ClassicAmount.tsx';
import { ClassicHeader } from './ClassicHeader.tsx';
import { ClassicNumber } from './ClassicNumber.tsx';
import { ClassicPlans, type PanelKind } from './ClassicPlans.tsx';
import { ClassicTools } from './ClassicTools.tsx';
import { IntoView } from './IntoView.tsx';
import { useClassicOperator } from './useClassicOperator.ts';

interface Props {
  kind: Kind;
  /** The chosen operator's id. */
  operator: string;
  onOperator: (operator: string) => void;
  balance: string | undefined;
  onDone: (result: RechargeResult) => void;
}

const isComplete = (kind: Kind, number: string) =>
  kind === 'DTH' ? number.length >= 4 : number.length === 10;

/** Without a choice of operators nothing else would say why the button stays closed. */
const notOnSale = ({ data, error }: { data: unknown[] | null; error: string }) =>
  error || (data?.length === 0 ? 'Google Play codes are not on sale right now.' : '');

/** On a phone the button and the price wait at the thumb, wherever the form is scrolled to. */
const IN_REACH =
  'max-side:sticky max-side:bottom-[calc(84px+env(safe-area-inset-bottom))] max-side:z-10 max-side:rounded-card max-side:bg-card max-side:p-2 max-side:shadow-lift [.kb-open_&]:bottom-2';

/** Everything on one form, for shops that choose by themselves, and for Google Play codes. */
export function ClassicRecharge({ kind, operator: chosen, onOperator, balance, onDone }: Props) {
  const [number, setNumber] = useState('');
  const [amount, setAmount] = useState('');
  const [error, setError] = useState('');
  const [panel, setPanel] = useState<PanelKind>();
  const [paying, setPaying] = useState(false);
  const form = useRef<HTMLDivElement>(null);

  const operators = useOperators(kind);
  const list = operators.data ?? [];
  const only = kind === 'GOOGLEPLAY' && list.length === 1 ? list[0] : undefined;
  const operator = list.find(({ operator_id }) => operator_id === chosen) ?? only;
  const detection = useClassicOperator(kind, number, list, onOperator);
  const details = useDthInfo();
  const quote = useRechargeQuote(operator?.operator_id ?? '', amount);

  const complete = isComplete(kind, number);
  const ready = operator !== undefined && complete && Number(amount) > 0;
  const toTop = () => form.current?.scrollIntoView({ behavior: scrollBehavior(), block: 'start' });

  function choose(operator: string) {
    onOperator(operator);
    detection.settle();
    setPanel(undefined);
    details.reset();
  }
  /** What was asked about one customer says nothing about the next. */
  function changeNumber(next: string) {
    setNumber(next);
    setPanel(undefined);
    details.reset();
  }
  function fail(message: string) {
    setPaying(false);
    setError(message);
    toTop();
  }
  return (
    <div ref={form} className="grid max-w-[720px] scroll-mt-4 grid-cols-1 gap-3">
      <ClassicHeader kind={kind} balance={balance} />
      <ErrorBox msg={error || (kind === 'GOOGLEPLAY' ? notOnSale(operators) : '')} />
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
      <div aria-hidden>
        <ErrorBox msg={error} />
      </div>
      {panel && operator && (
        <IntoView key={panel}>
          <ClassicPlans
            panel={panel}
            kind={kind}
            number={number}
            operator={operator}
            circleCode={detection.found?.circle_code ?? ''}
            onPick={({ rs }) => {
              setAmount(wholeRupees(rs));
              setPanel(undefined);
              toTop();
            }}
            onClose={() => setPanel(undefined)}
          />
        </IntoView>
      )}
      <div className={cx('grid gap-1 text-center', ready && IN_REACH)}>
        {(ready || quote) && <QuoteLine quote={quote} />}
        <Shortage quote={quote} balance={balance} />
        <Button
          size="large"
          full
          disabled={!ready}
          onClick={() => {
            setError('');
            setPaying(true);
          }}
        >
          {ready ? `Recharge ${formatMoney(amount)}` : 'Proceed'}
        </Button>
      </div>
      {paying && operator && (
        <RechargePin
          title={KINDS[kind].pinTitle}
          kind={kind}
          order={{ number, operator: operator.operator_id, amount }}
          operatorName={operator.operator_name}
          onDone={onDone}
          onFail={fail}
          onClose={() => setPaying(false)}
        />
      )}
    </div>
  );
}
