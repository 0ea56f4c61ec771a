import { PlaceholderPage } from '../PlaceholderPage.tsx';
import { AuthLayout } from './signed-out/AuthLayout.tsx';
import { BackLink } from './signed-out/pieces.tsx';

export default function ActivateAccountScreen() {
  return (
    <AuthLayout>
      <BackLink to="/login">Back to sign in</BackLink>
      <PlaceholderPage
        title="Activate your account"
        meanwhile="Our office activates your account for you. Call us and give your username."
        help={['/contact', 'Contact our office']}
      />
    </AuthLayout>
  );
}
