/*
 * Starts the client: the browser-wide handlers and the theme go in first, then the route is
 * settled and the worker registered, and the page is drawn once ready has resolved. App is
 * rendered last, on top of all that was prepared before it.
 */
import { createRoot } from 'react-dom/client';
import { App } from './App.tsx';
import { backButtonHandler } from './frame/back-button.ts';
import { adaptToInstalledApp, moveRouteIntoHash, registerWorker } from './frame/boot.ts';
import { loadBrand } from './frame/brand.ts';
import { installInputBehaviour, tapRipple } from './frame/input.ts';
import { keepInstallOffer } from './frame/install-offer.ts';
import { nativeLinkHandler } from './frame/links.ts';
import { applyTheme } from './frame/theme.ts';
import { surviveTranslation } from './frame/translation.ts';
import { updateWatcher } from './frame/updates.ts';
import { fetchAhead } from './prefetch.ts';
import { ready } from './start.ts';
import './kit/tokens.css';
import './frame/frame.css';

async function start() {
  surviveTranslation();
  keepInstallOffer();
  applyTheme();
  nativeLinkHandler();
  backButtonHandler();
  installInputBehaviour();
  document.addEventListener('pointerdown', tapRipple, { passive: true });
  // A true result ends the start here: nothing below runs and this pass draws no page.
  if (moveRouteIntoHash()) return;
  adaptToInstalledApp();
  registerWorker();
  await ready;
  // Letters that come after the first page is drawn would move it.
  document.fonts.load('1em Inter').catch(() => {});
  void loadBrand();
  updateWatcher();
  void fetchAhead();
  createRoot(document.getElementById('root')!).render(<App />);
}

void start();
