/*
 * Lets the user pick one of the phone's paired Bluetooth printers and print the receipt or a test
 * page on it. On mount and at each refresh `load` asks for the list and puts either the list or a
 * one-word state into `printers`; a list with entries shows the picker, the rest shows a hint. The
 * choice is not kept here: it goes up through `change` and comes back in `settings`, and printing
 * goes up through `print` with the chosen address.
 */
import { Bluetooth, RefreshCw } from 'lucide-react';
import { useCallback, useEffect, useState } from 'react';
import { Button } from '../../kit/Button.tsx';
import { IconButton } from '../../kit/IconButton.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import type { Receipt } from '../receipt.ts';
import { testReceipt } from './layout.ts';
import { openBluetoothSettings, type PairedPrinter, pairedPrinters } from './native-printer.ts';
import type { PrinterSettings } from './settings.ts';
import { failureMessage } from './usePrintJob.ts';

interface Props {
  receipt: Receipt;
  settings: PrinterSettings;
  change: (settings: Partial<PrinterSettings>) => void;
  busy: boolean;
  print: (receipt: Receipt, address: string) => void;
  startOver: (error?: string) => void;
}

const HINTS = {
  loading: 'Looking for paired printers...',
  missing: 'This app version has no Bluetooth printing yet. Update the app, or use RawBT below.',
  none: "No paired printer. Switch the printer on, pair it once in the phone's Bluetooth settings (PIN 0000 or 1234), then come back and tap refresh.",
};

/** The Bluetooth printers that the phone knows, in the phone app. */
export function PairedPrinters({ receipt, settings, change, busy, print, startOver }: Props) {
  // An empty array stands both for "none paired" and for a failed lookup; either way the hint is
  // `none`.
  const [printers, setPrinters] = useState<PairedPrinter[] | 'loading' | 'missing'>('loading');

  // biome-ignore lint/correctness/useExhaustiveDependencies: loads once, and again when asked
  const load = useCallback(async () => {
    startOver();
    setPrinters('loading');
    try {
      setPrinters(await pairedPrinters());
    } catch (failure) {
      // The installed shell lacks the printer plugin. That gets a hint of its own and no error, so
      // this returns before the error handling below.
      if ((failure as { code?: string }).code === 'UNIMPLEMENTED') return setPrinters('missing');
      setPrinters([]);
      startOver(failureMessage(failure));
    }
  }, []);
  useEffect(() => void load(), [load]);

  const list = Array.isArray(printers) ? printers : [];
  // A remembered address counts only while it is in the current list. Otherwise this is '', which
  // shows the placeholder and disables both print buttons.
  const chosen = list.find(({ address }) => address === settings.address)?.address ?? '';
  // Address and name go in one `change`, so the button never shows the name of an earlier printer.
  const choose = (address: string) =>
    change({ address, name: list.find((printer) => printer.address === address)?.name ?? '' });

  return (
    <div className="grid gap-3 rounded-field bg-sunk p-3">
      {list.length > 0 ? (
        <>
          <SelectField
            label="Printer"
            value={chosen}
            onChange={choose}
            placeholder="Choose your printer..."
            options={list.map(({ address, name }) => ({ value: address, label: name }))}
          />
          <Button disabled={busy || !chosen} onClick={() => print(receipt, chosen)}>
            Print on {(chosen && settings.name) || 'printer'}
          </Button>
          <Button kind="plain" disabled={busy || !chosen} onClick={() => print(testReceipt(), chosen)}>
            Test print
          </Button>
        </>
      ) : (
        <p role="status" className="text-dense text-soft">
          {HINTS[typeof printers === 'string' ? printers : 'none']}
        </p>
      )}
      <div className="flex items-center justify-between gap-2">
        <Button kind="quiet" icon={Bluetooth} onClick={() => void openBluetoothSettings().catch(() => {})}>
          Pair a printer
        </Button>
        <IconButton icon={RefreshCw} label="Refresh printers" onClick={() => void load()} />
      </div>
    </div>
  );
}
