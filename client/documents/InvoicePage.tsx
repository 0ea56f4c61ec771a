import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Invoice() {
  return <PlaceholderPage title="Invoice" />;
}
