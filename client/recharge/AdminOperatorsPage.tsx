/*
 * Shows the shared placeholder page under the title "Operators".
 */
import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminOperators() {
  return <PlaceholderPage title="Operators" />;
}
