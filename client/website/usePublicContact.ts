import { callApiCached } from '../frame/api.ts';
import { whatsAppLink } from '../kit/contact-links.ts';
import { isAwaited } from '../kit/loads.ts';
import { useLoad } from '../kit/useLoad.ts';

/** How to reach the operator of the site. */
interface PublicContact {
  mobile1?: string;
  mobile2?: string;
  email?: string;
  address?: string;
  timings?: string;
}

/** The same answer for all public pages. Until it is there, and when it fails, nothing is known. */
export function usePublicContact(): PublicContact & { wa: string; awaited: boolean } {
  const loaded = useLoad(
    () => callApiCached<PublicContact | null>('support', 'contact', { _quiet: true }),
    [],
    'pub-contact',
  );
  return { ...loaded.data, wa: whatsAppLink(loaded.data?.mobile1), awaited: isAwaited(loaded) };
}
