import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Downloads() {
  return <PlaceholderPage title="Downloads" />;
}
