import { PlaceholderPage } from '../PlaceholderPage.tsx';

export default function Reports() {
  return (
    <PlaceholderPage
      title="History"
      meanwhile="Every recharge and its result is also in your notifications."
      help={['/user/notifications', 'Open my notifications']}
    />
  );
}
