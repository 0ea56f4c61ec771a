import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AboutPage() {
  return <PlaceholderPage title="About us" />;
}
