import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminPsa() {
  return <PlaceholderPage title="PSA agents &amp; codes" />;
}
