import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminInsurance() {
  return <PlaceholderPage title="Insurance" />;
}
