import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Support() {
  return (
    <PlaceholderPage
      title="Support"
      meanwhile="Our team answers by phone, WhatsApp and email."
      help={['/contact', 'Contact our office']}
    />
  );
}
