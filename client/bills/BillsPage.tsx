import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Bills() {
  return <PlaceholderPage title="Bill payments" />;
}
