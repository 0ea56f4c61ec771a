/*
 * Shows the provider desk as an admin page, without any props.
 */
import { ProviderDesk } from './providers/ProviderDesk.tsx';

export default function AdminApis() {
  return <ProviderDesk />;
}
