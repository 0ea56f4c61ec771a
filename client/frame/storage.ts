// The browser may refuse its storage, or have none left: then a value is simply absent.

function guarded(name: 'sessionStorage' | 'localStorage') {
  return {
    get(key: string): string | null {
      try {
        return window[name].getItem(key);
      } catch {
        return null;
      }
    },
    /** False when the value could not be kept. */
    set(key: string, value: string): boolean {
      try {
        window[name].setItem(key, value);
        return true;
      } catch {
        return false;
      }
    },
    remove(key: string) {
      try {
        window[name].removeItem(key);
      } catch {}
    },
  };
}

/** Lives as long as the browser tab or app window. */
export const tabStorage = guarded('sessionStorage');

/** Lasts across restarts and is shared by all tabs. */
export const localStore = guarded('localStorage');

let owner = '';

/** Whose things `ownStore` holds from now on; nobody's while nobody is signed in. */
export const keepFor = (username = '') => {
  owner = username;
};

const ownKey = (key: string) => `${key}_${owner}`;

/** What one person leaves on a device at which others sign in too. It is there again when he comes back. */
export const ownStore = {
  get: (key: string) => (owner ? localStore.get(ownKey(key)) : null),
  set: (key: string, value: string) => owner !== '' && localStore.set(ownKey(key), value),
  remove: (key: string) => localStore.remove(ownKey(key)),
};

/** A kept text as JSON; null when it is absent or cannot be read. */
export function parsed(text: string | null): unknown {
  try {
    return text === null ? null : JSON.parse(text);
  } catch {
    return null;
  }
}
