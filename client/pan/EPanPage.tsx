import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function EPan() {
  return <PlaceholderPage title="e-PAN" />;
}
