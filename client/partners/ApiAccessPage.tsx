import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function ApiAccess() {
  return <PlaceholderPage title="API access" />;
}
