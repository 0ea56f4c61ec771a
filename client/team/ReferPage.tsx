import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Refer() {
  return <PlaceholderPage title="Refer &amp; earn" />;
}
