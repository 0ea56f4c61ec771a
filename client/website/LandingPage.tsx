import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function LandingPage() {
  return <PlaceholderPage title="Kavro" />;
}
