/*
 * Shows the same desk as the disputes page, without `disputes`.
 */
import { RechargeDesk } from './desk/RechargeDesk.tsx';

export default function AdminRecharges() {
  return <RechargeDesk />;
}
