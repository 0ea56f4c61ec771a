import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Shop() {
  return <PlaceholderPage title="Shop or Sell &amp; Earn" />;
}
