import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function ApiDocs() {
  return (
    <PlaceholderPage
      title="API documentation"
      meanwhile="Our team answers your questions about the API."
      help={['/contact', 'Write to our team']}
    />
  );
}
