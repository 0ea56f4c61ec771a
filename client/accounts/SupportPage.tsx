/*
 * Shows the placeholder page titled Support and nothing else.
 */
import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Support() {
  return <PlaceholderPage title="Support" />;
}
