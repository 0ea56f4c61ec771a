import { createContext, useContext } from 'react';

/** The site's notice in one line, for the ticker, and what opens it whole. */
export const NoticeContext = createContext({ note: '', open: () => {} });

export const useNotice = () => useContext(NoticeContext);

export const noticeLine = (text: string) =>
  text
    .split(/[\r\n]+/)
    .map((line) => line.trim())
    .filter(Boolean)
    .join('   •   ');

/** Seconds in which the ticker passes once: long notices need longer to be read. */
export const tickerSeconds = (text: string) => Math.max(16, Math.round(text.length * 0.2));
