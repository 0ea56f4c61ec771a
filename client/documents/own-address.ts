const bare = (host: string) => host.replace(/^www\./, '');

/**
 * Where the page may fetch one of our own files; nothing for a file of another server, which the security policy
 * would refuse. The service writes the site's name in one way, while people come with and without "www.".
 */
export function ownAddress(address: string, origin = location.origin): string | undefined {
  if (!address) return;
  try {
    const { host, pathname, search } = new URL(address, origin);
    if (bare(host) === bare(new URL(origin).host)) return origin + pathname + search;
  } catch {
    // What is no address is not ours.
  }
}

export const withoutScheme = (address: string) => address.replace(/^https?:\/\//i, '');
