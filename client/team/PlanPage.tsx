import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Plan() {
  return <PlaceholderPage title="Plan &amp; rates" />;
}
