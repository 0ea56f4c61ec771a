import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminPlans() {
  return <PlaceholderPage title="Plans &amp; rates" />;
}
