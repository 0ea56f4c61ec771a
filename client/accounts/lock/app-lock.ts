import { inNativeShell } from '../../frame/native.ts';
import { localStore } from '../../frame/storage.ts';

const KEY = 'kavro_lock';

/** Whether the app asks for its owner when it is opened again. The phone app does unless told otherwise. */
export const appLockSetting = {
  enabled: () => (localStore.get(KEY) ?? (inNativeShell ? '1' : '0')) === '1',
  set: (on: boolean) => void localStore.set(KEY, on ? '1' : '0'),
};
