/*
 * Shows the recharge desk with its `disputes` switch turned on.
 */
import { RechargeDesk } from './desk/RechargeDesk.tsx';

export default function AdminDisputes() {
  return <RechargeDesk disputes />;
}
