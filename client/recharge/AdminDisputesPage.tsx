/*
 * Shows the shared placeholder page under the title "Recharge disputes".
 */
import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminDisputes() {
  return <PlaceholderPage title="Recharge disputes" />;
}
