import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function AdminSearch() {
  return <PlaceholderPage title="Search everything" />;
}
