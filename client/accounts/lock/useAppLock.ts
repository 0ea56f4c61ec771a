import { useEffect, useRef, useState } from 'react';
import { CLASS } from '../../frame/classes.ts';
import { isPaymentOpen } from '../../frame/paying.ts';
import { useAuth } from '../../frame/session.tsx';
import { tabStorage } from '../../frame/storage.ts';
import { tokenStore } from '../../frame/token.ts';
import { deviceVerifyAvailable, verifyDeviceUser } from '../../paying/device-owner.ts';
import { appLockSetting } from './app-lock.ts';

const OPENED = 'kavro_opened';
/** When the page was hidden: a phone may throw it away meanwhile, and load it anew for whoever picks it up. */
const LEFT = 'kavro_left';
const AWAY_AT_MOST = 60_000;
const PROMPT_AFTER = 600;

const isLongAgo = (time: number) => Date.now() - time > AWAY_AT_MOST;

/** The session that was on this device when it was left alone; null when this tab was unlocked a moment ago. */
function sessionToLock(): string | null {
  const left = tabStorage.get(LEFT);
  const opened = tabStorage.get(OPENED) !== null && !(left && isLongAgo(Number(left)));
  return appLockSetting.enabled() && !opened ? tokenStore.get() : null;
}

export function useAppLock() {
  const { user } = useAuth();
  // A lock holds one session: whoever signs in with the password has shown who he is.
  const [lockedSession, setLockedSession] = useState(sessionToLock);
  const [keepsPage, setKeepsPage] = useState(false);
  const [verifying, setVerifying] = useState(false);
  const [failed, setFailed] = useState(false);
  const asking = useRef(false);
  const hiddenSince = useRef<number | null>(null);
  const signedIn = user !== null;
  const locked = signedIn && lockedSession !== null && lockedSession === tokenStore.get();

  async function unlock() {
    if (asking.current) return;
    asking.current = true;
    setVerifying(true);
    setFailed(false);
    const known = await verifyDeviceUser('Unlock Kavro');
    asking.current = false;
    setVerifying(false);
    if (!known) return setFailed(true);
    // The phone's own prompt may have hidden the page.
    hiddenSince.current = null;
    setLockedSession(null);
  }
  const newest = useRef(unlock);
  newest.current = unlock;

  useEffect(() => {
    if (!locked) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let over = false;
    deviceVerifyAvailable().then((available) => {
      if (over) return;
      if (available) timer = setTimeout(() => newest.current(), PROMPT_AFTER);
      else setLockedSession(null);
    });
    return () => {
      over = true;
      clearTimeout(timer);
    };
  }, [locked]);

  useEffect(() => {
    if (!signedIn) return;
    // Whoever finds the phone locked must not open it by loading the page anew.
    if (locked) tabStorage.remove(OPENED);
    else tabStorage.set(OPENED, '1');
    tabStorage.remove(LEFT);
  }, [signedIn, locked]);

  useEffect(() => {
    function followPage() {
      if (document.hidden) {
        hiddenSince.current ??= Date.now();
        tabStorage.set(LEFT, String(hiddenSince.current));
        return;
      }
      const since = hiddenSince.current;
      hiddenSince.current = null;
      tabStorage.remove(LEFT);
      if (!signedIn || locked || since === null || !appLockSetting.enabled()) return;
      if (!isLongAgo(since)) return;
      setKeepsPage(isPaymentOpen() || document.querySelector(`.${CLASS.keptWhileLocked}`) !== null);
      setFailed(false);
      setLockedSession(tokenStore.get());
    }
    document.addEventListener('visibilitychange', followPage);
    return () => document.removeEventListener('visibilitychange', followPage);
  }, [signedIn, locked]);

  return { locked, keepsPage, verifying, failed, unlock };
}
