/*
 * Shows the shared placeholder page under the title "Live recharge".
 */
import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminLiveRecharge() {
  return <PlaceholderPage title="Live recharge" />;
}
