import { createRoot } from 'react-dom/client';
import { App } from './App.tsx';
import { backButtonHandler } from './frame/back-button.ts';
import { adaptToInstalledApp, moveRouteIntoHash, registerWorker } from './frame/boot.ts';
import { loadBrand } from './frame/brand.ts';
import { installInputBehaviour, tapRipple } from './frame/input.ts';
import { keepInstallOffer } from './frame/install-offer.ts';
import { nativeLinkHandler } from './frame/links.ts';
import { applyTheme } from './frame/theme.ts';
import { updateWatcher } from './frame/updates.ts';
import './kit/tokens.css';
import './frame/frame.css';

/** The page fetches the app's styles without waiting for them, so that the launch screen is there at once. */
const styled = new Promise<unknown>((resolve) => {
  const styles = document.querySelector<HTMLLinkElement>('link[as=style]');
  if (!styles) return resolve(null);
  styles.onload = styles.onerror = resolve;
  styles.rel = 'stylesheet';
});

async function start() {
  keepInstallOffer();
  applyTheme();
  nativeLinkHandler();
  backButtonHandler();
  installInputBehaviour();
  document.addEventListener('pointerdown', tapRipple, { passive: true });
  if (moveRouteIntoHash()) return;
  adaptToInstalledApp();
  registerWorker();
  void loadBrand();
  updateWatcher();
  await styled;
  createRoot(document.getElementById('root')!).render(<App />);
}

void start();
