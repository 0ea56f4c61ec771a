import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Team() {
  return <PlaceholderPage title="My team" />;
}
