import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminShop() {
  return <PlaceholderPage title="Shop or Sell &amp; Earn" />;
}
