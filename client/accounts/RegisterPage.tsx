import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function RegisterScreen() {
  return <PlaceholderPage title="Create an account" />;
}
