import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function SignInScreen({ admin = false }: { admin?: boolean }) {
  return <PlaceholderPage title={admin ? 'Administrator sign-in' : 'Sign in'} />;
}
