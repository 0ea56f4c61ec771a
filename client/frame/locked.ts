import { createContext } from 'react';

/** True on a page that goes on under the app lock, where nobody reads what it says. */
export const LockedContext = createContext(false);
