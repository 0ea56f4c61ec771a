import { PlaceholderPage } from '../PlaceholderPage.tsx';

const TITLES = {
  terms: 'Terms and conditions',
  privacy: 'Privacy policy',
  refund: 'Refund policy',
};

export default function LegalPage({ page }: { page: keyof typeof TITLES }) {
  return <PlaceholderPage title={TITLES[page]} />;
}
