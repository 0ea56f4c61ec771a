import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Profile() {
  return <PlaceholderPage title="My profile" />;
}
