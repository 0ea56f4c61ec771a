import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminPartners() {
  return <PlaceholderPage title="API partners" />;
}
