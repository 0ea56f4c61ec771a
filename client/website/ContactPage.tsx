import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function ContactPage() {
  return <PlaceholderPage title="Contact us" />;
}
