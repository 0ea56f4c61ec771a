/*
 * Offers the ways to print a receipt that this device supports, along with paper, style and
 * privacy choices. The receipt is first stripped of private rows, then either rendered to printer
 * bytes for the plugin, serial, BLE and RawBT routes or handed as it is to the browser's print
 * dialog. Each route runs through the one `usePrintJob`, whose `busy` disables the print buttons
 * and whose `job` feeds the status box.
 */
import { Bluetooth, Printer } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useAppInfo } from '../../frame/brand.ts';
import { scrollBehavior } from '../../frame/motion.ts';
import { inNativeShell } from '../../frame/native.ts';
import { useAuth } from '../../frame/session.tsx';
import { Button } from '../../kit/Button.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { type Receipt, withoutPrivateRows } from '../receipt.ts';
import { printViaWebBluetooth } from './bluetooth.ts';
import { printInBrowser } from './browser-print.ts';
import { canWrite } from './escpos.ts';
import { printHeader } from './header.ts';
import { printViaPlugin, printViaRawBT } from './native-printer.ts';
import { PairedPrinters } from './PairedPrinters.tsx';
import { PrintStatus } from './PrintStatus.tsx';
import { renderReceiptBytes } from './raster.ts';
import { printViaWebSerial } from './serial.ts';
import { keepPrinterSettings, type PrinterSettings, readPrinterSettings } from './settings.ts';
import { usePrintJob } from './usePrintJob.ts';

const ANDROID = /android/i.test(navigator.userAgent);
/**
 * Both are false inside the native shell, where `PairedPrinters` does the direct printing. If a
 * browser has both, serial gets the main button and BLE moves into the fold-out part below.
 */
const SERIAL = !inNativeShell && 'serial' in navigator;
const BLUETOOTH = !inNativeShell && 'bluetooth' in navigator;

const NO_RAWBT =
  'The RawBT app did not open. Install "RawBT" from the Play Store, open it once, choose your printer inside it, then try again.';
/**
 * The order of the cases matters: an Android browser with Web Serial gets the pairing advice, and
 * only one without it is sent to RawBT.
 */
const NOTE = inNativeShell
  ? 'RawBT is a free app that works with every thermal printer if the direct Bluetooth button does not.'
  : SERIAL
    ? "First pair the printer in the phone's or computer's Bluetooth settings, then tap Print by Bluetooth and pick it once."
    : ANDROID
      ? 'On Android, install the free RawBT app to use any Bluetooth printer.'
      : 'For a USB or Wi-Fi printer use Browser print.';

/** Prints a receipt; `r` comes with all its rows and loses the private ones here. */
export default function PrinterPanel({ r }: { r: Receipt }) {
  // The same header goes into the `canWrite` check, the bytes and the browser page, so the check
  // covers the text that will be printed.
  const header = printHeader(useAppInfo(), useAuth().user);
  // The function itself is passed, not its result, so the stored settings are read on the first
  // render only.
  const [settings, setSettings] = useState(readPrinterSettings);
  // Kept out of the saved settings: whenever the panel is mounted, it starts without the private
  // rows.
  const [withPrivate, setWithPrivate] = useState(false);
  const { job, busy, runPrintJob, startOver } = usePrintJob();
  const panel = useRef<HTMLElement>(null);
  useEffect(() => void panel.current?.scrollIntoView({ behavior: scrollBehavior(), block: 'start' }), []);

  // Everything that prints must take `receipt`, not `r`; with `r` the commission and balance would
  // reach the paper while the box is unticked.
  const receipt = withPrivate ? r : withoutPrivateRows(r);
  // Until the user picks a style, the content decides: a customer name in Bengali gives `picture`,
  // a receipt in plain letters gives `text`. The derived style is not saved, so the next receipt
  // is judged afresh.
  const style = settings.style ?? (canWrite(receipt, header) ? 'text' : 'picture');
  // The effective style replaces the one in `settings`, which may be unset. A test print passes
  // its own receipt but still uses the style worked out for the receipt on screen.
  const bytes = (of = receipt) => renderReceiptBytes(of, { ...settings, style }, header);
  // Merges into the settings of the current render, so two calls from one handler would lose the
  // first change. Values that belong together must come in one `part`.
  const change = (part: Partial<PrinterSettings>) => {
    const next = { ...settings, ...part };
    setSettings(next);
    keepPrinterSettings(next);
  };

  // The bytes are rendered inside the job, so a failure while rendering counts as a failure of
  // that job, and the receipt is not rendered before someone prints.
  const overSerial = () => runPrintJob(() => printViaWebSerial(bytes()));
  // The name comes back only after the last piece is written, so this sentence cannot appear for a
  // print that broke off.
  const overBluetooth = () => runPrintJob(async () => `Printed on ${await printViaWebBluetooth(bytes())}`);
  const overRawBT = () =>
    runPrintJob(async () => {
      // A false result is turned into an error here; otherwise the job would go on to report that
      // RawBT opened.
      if (!(await printViaRawBT(bytes()))) throw new Error(NO_RAWBT);
      return 'RawBT opened: it prints now. If paper does not come, choose the printer inside RawBT.';
    });
  // Takes the receipt and the paper width but no bytes and no style: the browser draws the text
  // with its own fonts, so other scripts need no picture.
  const overDialog = () =>
    runPrintJob(async () => {
      await printInBrowser(receipt, settings.paper, header);
      return 'Opening the print dialog...';
    });

  return (
    <section
      ref={panel}
      aria-labelledby="print-receipt"
      className="grid scroll-mt-2 gap-3 border-line border-t pt-4"
    >
      <h3 id="print-receipt" className="flex items-center gap-2 font-semibold text-lg">
        <Printer aria-hidden className="size-5 text-brand" /> Print receipt
      </h3>
      <div className="grid grid-cols-2 gap-3">
        <SelectField
          label="Paper"
          value={String(settings.paper)}
          onChange={(paper) => change({ paper: paper === '80' ? 80 : 58 })}
          options={[
            { value: '58', label: '58 mm' },
            { value: '80', label: '80 mm' },
          ]}
        />
        <SelectField
          label="Print as"
          value={style}
          onChange={(style) => change({ style: style === 'picture' ? style : 'text' })}
          options={[
            { value: 'text', label: 'Text (fast)' },
            { value: 'picture', label: 'Picture (Bengali / Hindi names)' },
          ]}
        />
      </div>
      <Checkbox
        label="Also print my commission and wallet balance"
        checked={withPrivate}
        onChange={setWithPrivate}
      />
      {inNativeShell && (
        <PairedPrinters
          receipt={receipt}
          settings={settings}
          change={change}
          busy={busy}
          print={(what, address) => void runPrintJob(() => printViaPlugin(address, bytes(what)))}
          startOver={startOver}
        />
      )}
      <div className="grid gap-2">
        {(SERIAL || BLUETOOTH) && (
          <Button icon={Bluetooth} disabled={busy} onClick={SERIAL ? overSerial : overBluetooth}>
            Print by Bluetooth
          </Button>
        )}
        {(inNativeShell || ANDROID) && (
          <Button kind="plain" disabled={busy} onClick={overRawBT}>
            RawBT app
          </Button>
        )}
        {!inNativeShell && (
          <Button
            kind={SERIAL || BLUETOOTH ? 'plain' : 'main'}
            icon={Printer}
            disabled={busy}
            onClick={overDialog}
          >
            Browser print
          </Button>
        )}
      </div>
      <PrintStatus {...job} />
      {SERIAL && BLUETOOTH && (
        <details>
          <summary className="reach w-fit font-medium text-brand text-dense">
            Printer not in the list? Try another way
          </summary>
          <p className="my-2 text-dense text-soft">
            Some small printers use low-energy Bluetooth (BLE). They need no pairing.
          </p>
          <Button kind="plain" disabled={busy} onClick={overBluetooth}>
            Search BLE printers
          </Button>
        </details>
      )}
      <p className="text-faint text-sm">{NOTE}</p>
    </section>
  );
}
