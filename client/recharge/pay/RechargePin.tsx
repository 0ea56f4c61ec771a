import { useRef, useState } from 'react';
import { formatMoney } from '../../kit/format.ts';
import { GroupedNumber } from '../../kit/GroupedNumber.tsx';
import { messageOf } from '../../kit/loads.ts';
import { PinDialog } from '../../paying/PinDialog.tsx';
import type { RechargeResult } from '../answers.ts';
import { KINDS, type Kind } from '../kinds.ts';
import { type RechargeOrder, submitRecharge } from './submitRecharge.ts';

interface Props {
  title: string;
  kind: Kind;
  order: RechargeOrder;
  operatorName: string;
  onDone: (result: RechargeResult) => void;
  /** The dialog must go; the text says why. */
  onFail: (message: string) => void;
  onClose: () => void;
}

/** Most operators have answered long before. */
const SLOW_MS = 10_000;
const SLOW_NOTE = 'The operator takes longer than usual. Stay here: the result comes within a minute.';

export function RechargePin({ title, kind, order, operatorName, onDone, onFail, onClose }: Props) {
  const paying = useRef(false);
  const [slow, setSlow] = useState(false);
  return (
    <PinDialog
      title={title}
      busyTitle="Processing your recharge"
      busyNote={slow ? SLOW_NOTE : undefined}
      amount={formatMoney(order.amount)}
      lines={[
        ['Operator', operatorName],
        [KINDS[kind].number, <GroupedNumber key="number" number={order.number} />],
      ]}
      onSubmit={async (credentials) => {
        paying.current = true;
        const waiting = setTimeout(() => setSlow(true), SLOW_MS);
        try {
          const result = await submitRecharge(order, credentials);
          // The service names the rate that the order is sold under; people know the operator.
          onDone({ ...result, operator: operatorName });
        } finally {
          clearTimeout(waiting);
          setSlow(false);
          paying.current = false;
        }
      }}
      onFail={(failure) => onFail(messageOf(failure))}
      // Who closes it while the money moves would never learn how it ended.
      onClose={() => paying.current || onClose()}
    />
  );
}
