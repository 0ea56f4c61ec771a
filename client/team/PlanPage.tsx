import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Plan() {
  return (
    <PlaceholderPage
      title="Plan &amp; rates"
      meanwhile="What you pay and earn on a recharge is shown before you confirm it."
    />
  );
}
