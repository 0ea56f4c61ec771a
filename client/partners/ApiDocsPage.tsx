import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function ApiDocs() {
  return <PlaceholderPage title="API documentation" />;
}
