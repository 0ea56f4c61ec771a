/*
 * Keeps the choice of light or dark on the device and puts it on the root element, where no mark
 * leaves the choice to the system.
 */
import { localStore } from './storage.ts';

const THEME = 'kavro_theme';

export type Theme = 'light' | 'dark' | 'system';

export function readTheme(): Theme {
  const kept = localStore.get(THEME);
  return kept === 'light' || kept === 'dark' ? kept : 'system';
}

export function setTheme(theme: Theme) {
  if (theme === 'system') localStore.remove(THEME);
  else localStore.set(THEME, theme);
  applyTheme(theme);
}

export function applyTheme(theme: Theme = readTheme()) {
  const root = document.documentElement;
  if (theme === 'system') {
    root.removeAttribute('data-theme');
    root.style.removeProperty('color-scheme');
  } else {
    root.setAttribute('data-theme', theme);
    root.style.colorScheme = theme;
  }
  // For 'system' the media query is read only at this call, so the theme-color keeps its value
  // until the next one.
  const dark = theme === 'dark' || (theme === 'system' && matchMedia('(prefers-color-scheme: dark)').matches);
  document.querySelector('meta[name=theme-color]')?.setAttribute('content', dark ? '#08121a' : '#0f766e');
}
