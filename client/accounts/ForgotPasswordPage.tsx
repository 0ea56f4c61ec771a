import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function ForgotPasswordScreen() {
  return <PlaceholderPage title="Forgot password" />;
}
