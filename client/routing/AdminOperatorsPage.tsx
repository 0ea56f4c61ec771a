/*
 * Shows the operator desk as an admin page, without any props.
 */
import { OperatorDesk } from './operators/OperatorDesk.tsx';

export default function AdminOperators() {
  return <OperatorDesk />;
}
