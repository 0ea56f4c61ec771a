import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Recharge() {
  return <PlaceholderPage title="Recharge" />;
}
