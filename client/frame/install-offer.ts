/** The browser's offer to install the app. It can be used once. */
export type InstallOffer = Event & {
  prompt(): Promise<unknown>;
  userChoice: Promise<{ outcome: 'accepted' | 'dismissed' }>;
};

let offer: InstallOffer | null = null;
const readers = new Set<() => void>();

export const installOffer = () => offer;

/** Whoever reads the offer shows it in his own way; without a reader the browser shows it in its. */
export function watchInstallOffer(reader: () => void) {
  readers.add(reader);
  return () => void readers.delete(reader);
}

export function setInstallOffer(next: InstallOffer | null) {
  offer = next;
  for (const reader of readers) reader();
}

/** The browser makes its offer early, maybe before anything is drawn. */
export function keepInstallOffer() {
  window.addEventListener('beforeinstallprompt', (event) => {
    if (readers.size > 0) event.preventDefault();
    setInstallOffer(event as InstallOffer);
  });
  window.addEventListener('appinstalled', () => setInstallOffer(null));
}

/** Lets the browser ask, and tells whether the person said yes. The offer is spent either way. */
export async function takeInstallOffer(): Promise<boolean> {
  const taken = offer;
  try {
    await taken?.prompt();
    return (await taken?.userChoice)?.outcome === 'accepted';
  } catch {
    return false;
  } finally {
    setInstallOffer(null);
  }
}
