import { localStore, parsed } from '../../frame/storage.ts';

/** Its width in millimetres. */
export type Paper = 58 | 80;

export interface PrinterSettings {
  paper: Paper;
  /** Nothing while nobody has chosen: then what is printed decides. */
  style?: 'text' | 'picture';
  /** The Bluetooth printer chosen in the phone app. */
  address: string;
  name: string;
}

const KEY = 'kv_thermal';

/** What is missing or no longer offered reads as the usual choice. */
export function readPrinterSettings(): PrinterSettings {
  const kept = (parsed(localStore.get(KEY)) ?? {}) as Partial<PrinterSettings>;
  return {
    paper: kept.paper === 80 ? 80 : 58,
    style: kept.style === 'picture' || kept.style === 'text' ? kept.style : undefined,
    address: kept.address ?? '',
    name: kept.name ?? '',
  };
}

export const keepPrinterSettings = (settings: PrinterSettings) =>
  void localStore.set(KEY, JSON.stringify(settings));
