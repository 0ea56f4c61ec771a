import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Company() {
  return <PlaceholderPage title="My company" />;
}
