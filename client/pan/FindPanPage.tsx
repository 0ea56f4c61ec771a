import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function FindPan() {
  return <PlaceholderPage title="Find PAN" />;
}
