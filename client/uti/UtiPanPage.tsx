import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function UtiPan() {
  return <PlaceholderPage title="PAN 2.0" />;
}
