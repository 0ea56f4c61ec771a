import { newReaders } from './readers.ts';

/** The browser's offer to install the app. It can be used once. */
type InstallOffer = Event & {
  prompt(): Promise<unknown>;
  userChoice: Promise<{ outcome: 'accepted' | 'dismissed' }>;
};

let offer: InstallOffer | null = null;
const readers = newReaders();

export const installOffer = () => offer;

/** Whoever reads the offer shows it in his own way; without a reader the browser shows it in its. */
export const watchInstallOffer = readers.watch;

function setInstallOffer(next: InstallOffer | null) {
  offer = next;
  readers.tell();
}

/** The browser makes its offer early, maybe before anything is drawn. */
export function keepInstallOffer() {
  window.addEventListener('beforeinstallprompt', (event) => {
    if (readers.any()) event.preventDefault();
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
