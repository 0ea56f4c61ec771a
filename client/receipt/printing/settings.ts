import { localStore, parsed } from '../../frame/storage.ts';

/** Its width in millimetres. */
export type Paper = 58 | 80;

export interface PrinterSettings {
  paper: Paper;
  style: 'text' | 'picture';
  /** The Bluetooth printer chosen in the phone app. */
  address: string;
  name: string;
}

const KEY = 'kv_thermal';
const DEFAULTS: PrinterSettings = { paper: 58, style: 'text', address: '', name: '' };

export const readPrinterSettings = (): PrinterSettings => ({
  ...DEFAULTS,
  ...(parsed(localStore.get(KEY)) as Partial<PrinterSettings> | null),
});

export const keepPrinterSettings = (settings: PrinterSettings) =>
  void localStore.set(KEY, JSON.stringify(settings));
