/*
 * Joins a recharge order to the shared PIN dialog. The dialog calls `send` with what was
 * confirmed, `submit` adds it to the order of number, operator and amount, and a rejection passes
 * through `explainRepeat` with the wording for recharges.
 */
import type { RechargeResult } from '../../../contract/recharge.ts';
import { GroupedNumber } from '../../kit/GroupedNumber.tsx';
import { PayDialog } from '../../paying/PayDialog.tsx';
import type { Quote } from '../../paying/price.ts';
import { buying, explainRepeat } from '../../paying/purchase.ts';
import type { Payment } from '../../paying/usePayment.ts';
import { type Operator, soldAs } from '../answers.ts';
import { KINDS, type Kind } from '../kinds.ts';

interface Props {
  payment: Payment<RechargeResult>;
  title: string;
  kind: Kind;
  operator: Operator;
  number: string;
  amount: string;
  /**
   * Gives only the debit shown; the order itself carries `amount`, so a missing quote does not
   * change what is sent.
   */
  quote: Quote | undefined;
}

/**
 * Points to History because the earlier recharge may still be open or may have failed.
 */
const REPEATED = 'This number had a recharge a few minutes ago. If it was yours, History says how it ended.';

export function RechargePin({ payment, title, kind, operator, number, amount, quote }: Props) {
  const submit = buying('recharge', 'submit', { number, operator: operator.operator_id, amount });
  return (
    <PayDialog
      payment={payment}
      send={(confirmed) => submit(confirmed).catch(explainRepeat(REPEATED))}
      soldIn={soldAs(number)}
      title={title}
      amount={amount}
      debit={quote?.pay}
      lines={[
        ['Operator', operator.operator_name],
        [KINDS[kind].number, <GroupedNumber key="number" number={number} />],
      ]}
      busyTitle="Processing your recharge"
      slowNote="The operator takes longer than usual. Stay here: the result comes within a minute."
    />
  );
}
