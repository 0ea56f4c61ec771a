import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function GiftCards() {
  return <PlaceholderPage title="Gift cards" />;
}
