/*
 * Shows today's recharges as an admin page, without any props.
 */
import { LiveRecharges } from './desk/LiveRecharges.tsx';

export default function AdminLiveRecharge() {
  return <LiveRecharges />;
}
