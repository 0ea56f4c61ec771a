/*
 * Shows the shared placeholder under "More", without a help link.
 */
import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function More() {
  return <PlaceholderPage title="More" />;
}
