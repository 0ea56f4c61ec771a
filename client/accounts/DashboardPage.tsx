/*
 * Shows the shared placeholder under "Home", without a help link.
 */
import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Dashboard() {
  return <PlaceholderPage title="Home" />;
}
