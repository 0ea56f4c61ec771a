/*
 * Decides whether to ask for an installation and in which form. It weighs the browser's offer, the
 * page shown, an earlier refusal and a copy already installed, then renders nothing, the dialog or
 * the bar. Both forms share one put-off time, so declining either silences the other as well.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { installOffer, takeInstallOffer, watchInstallOffer } from '../../frame/install-offer.ts';
import { isInstalledApp } from '../../frame/native.ts';
import { localStore, tabStorage } from '../../frame/storage.ts';
import { overlay } from '../../kit/page.tsx';

const InstallDialog = overlay(() => import('./InstallDialog.tsx'));
const InstallBar = overlay(() => import('./InstallBar.tsx'));

const PUT_OFF = 'kavro_install_hide';
const JUST_INSTALLED = 'kavro_just_installed';
const PUT_OFF_FOR = 3 * 86_400_000;
const OFFER_COMES_WITHIN = 4_000;

const browser: Navigator & { getInstalledRelatedApps?: () => Promise<unknown[]> } = navigator;

// An iPad calls itself a Mac.
const ios =
  /iphone|ipad|ipod/i.test(browser.userAgent) ||
  (browser.platform === 'MacIntel' && browser.maxTouchPoints > 1);
/**
 * An iPad that poses as a Mac may carry neither word, hence the ios test first.
 */
const phone = ios || /android|mobile/i.test(browser.userAgent);

/** The prompt stands outside the router. */
function watchPage(reader: () => void) {
  const over = new AbortController();
  for (const event of ['kavro:page', 'hashchange'])
    window.addEventListener(event, reader, { signal: over.signal });
  return () => over.abort();
}

/** Asks whoever uses a browser to install the app: a phone with a dialog over everything, others with a bar. */
export function InstallPrompt() {
  const offered = useSyncExternalStore(watchInstallOffer, installOffer) !== null;
  // The snapshot is a boolean, so this renders again only on entering or leaving the admin pages.
  const inOffice = useSyncExternalStore(watchPage, () => location.hash.startsWith('#/admin'));
  // A refusal two days old gives 172,800,000, which is below the limit of 259,200,000, so nothing
  // is shown. A missing entry becomes 0 or NaN, and neither counts as put off.
  const [putOff, setPutOff] = useState(() => Date.now() - Number(localStore.get(PUT_OFF)) < PUT_OFF_FOR);
  const [justInstalled, setJustInstalled] = useState(() => tabStorage.get(JUST_INSTALLED) === '1');
  const [hasCopy, setHasCopy] = useState(false);
  const [waiting, setWaiting] = useState(true);

  useEffect(() => {
    const timer = setTimeout(() => setWaiting(false), OFFER_COMES_WITHIN);
    const installed = () => {
      tabStorage.set(JUST_INSTALLED, '1');
      setJustInstalled(true);
    };
    window.addEventListener('appinstalled', installed);
    browser.getInstalledRelatedApps?.().then(
      (apps) => setHasCopy(apps.length > 0),
      () => {},
    );
    return () => {
      clearTimeout(timer);
      window.removeEventListener('appinstalled', installed);
    };
  }, []);

  function later() {
    localStore.set(PUT_OFF, String(Date.now()));
    setPutOff(true);
  }

  if (isInstalledApp() || hasCopy || inOffice || putOff) return null;
  if (phone && !justInstalled)
    return (
      <InstallDialog
        ios={ios}
        offered={offered}
        waiting={waiting}
        onInstall={takeInstallOffer}
        onContinue={later}
      />
    );
  // Without an offer a computer gets nothing, while a phone still gets the bar, which can explain
  // the steps.
  return (offered || phone) && <InstallBar ios={ios} offered={offered} onLater={later} />;
}
