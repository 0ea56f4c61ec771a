import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Certificate() {
  return <PlaceholderPage title="Certificate" />;
}
