import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Insurance() {
  return <PlaceholderPage title="Insurance" />;
}
