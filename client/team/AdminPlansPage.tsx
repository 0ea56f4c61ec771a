/*
 * Shows the plan editor as a page, without props or state.
 */
import { PlanEditor } from './plans/PlanEditor.tsx';

export default function AdminPlans() {
  return <PlanEditor />;
}
