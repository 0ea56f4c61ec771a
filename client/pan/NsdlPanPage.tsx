import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function NsdlPan() {
  return <PlaceholderPage title="NSDL PAN" />;
}
