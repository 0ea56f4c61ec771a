import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function ApiAccess() {
  return (
    <PlaceholderPage
      title="API access"
      meanwhile="Our team answers your questions about the API."
      help={['/contact', 'Write to our team']}
    />
  );
}
