import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Reports() {
  return <PlaceholderPage title="History" />;
}
