/*
 * Shows the shared placeholder page under the title "Recharges".
 */
import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminRecharges() {
  return <PlaceholderPage title="Recharges" />;
}
