/*
 * Shows the shared placeholder page under the title "Providers (APIs)".
 */
import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminApis() {
  return <PlaceholderPage title="Providers (APIs)" />;
}
