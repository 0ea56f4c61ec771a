import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function PanApply() {
  return <PlaceholderPage title="NSDL Offline" />;
}
