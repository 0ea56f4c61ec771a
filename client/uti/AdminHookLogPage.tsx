import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminHookLog() {
  return <PlaceholderPage title="Webhook log" />;
}
