import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Tokens() {
  return <PlaceholderPage title="UTI tokens" />;
}
