import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminMobikwik() {
  return <PlaceholderPage title="MobiKwik BBPS" />;
}
