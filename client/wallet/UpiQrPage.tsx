import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function UpiQr() {
  return <PlaceholderPage title="My shop QR" />;
}
