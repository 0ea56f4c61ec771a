import type { RechargeResult } from '../../../contract/recharge.ts';
import { usePayment } from '../../paying/usePayment.ts';
import type { Operator, Recharged } from '../answers.ts';

export function useRechargePayment(operator: Operator | undefined, onDone: (result: Recharged) => void) {
  return usePayment<RechargeResult>({
    thing: 'recharge',
    onResult(result) {
      // The service names the rate that the order is sold under; people know the operator.
      const order = { ...result.order, operator: operator?.operator_name ?? result.order.operator };
      onDone({ ...result, order });
    },
  });
}
