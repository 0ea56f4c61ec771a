import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function MkBills() {
  return <PlaceholderPage title="All bills" />;
}
