/*
 * Draws the app's icon and the numbered steps for installing by hand, shared by the bar's sheet
 * and the full-screen dialog. The ios flag picks the Safari steps or the Chrome ones. thenOpen
 * changes only the last Safari step, and the Chrome list reads the same with or without it.
 */
import { Share, SquarePlus } from 'lucide-react';

/**
 * The alt text is empty because the app's name stands beside the icon wherever it is used with a
 * heading.
 */
export const AppIcon = ({ size }: { size: number }) => (
  <img src="/brand/icon-192.png" alt="" width={size} height={size} className="shrink-0 rounded-[22%]" />
);

const ICON = 'inline size-4.5 align-text-bottom text-brand';

/** How to install by hand. `thenOpen` is for those who cannot go on in the browser. */
export const InstallSteps = ({ ios, thenOpen }: { ios: boolean; thenOpen?: boolean }) => (
  <ol className="grid w-full list-decimal gap-2.5 rounded-field bg-sunk py-3.5 pr-3 pl-8 text-left [&_b]:font-semibold">
    {ios ? (
      <>
        <li>
          Tap the <Share aria-hidden className={ICON} /> <b>Share</b> button at the bottom of Safari
        </li>
        <li>
          Choose <SquarePlus aria-hidden className={ICON} /> <b>Add to Home Screen</b>
        </li>
        {thenOpen ? (
          <li>
            Tap <b>Add</b>, then open <b>Kavro</b> from your home screen
          </li>
        ) : (
          <li>
            Tap <b>Add</b> - the Kavro icon appears on your home screen
          </li>
        )}
      </>
    ) : (
      <>
        <li>
          Open this site in <b>Google Chrome</b>
        </li>
        <li>
          Tap the <b>⋮</b> menu at the top right
        </li>
        <li>
          Choose <b>Install app</b> (or <b>Add to Home screen</b>) and confirm
        </li>
      </>
    )}
  </ol>
);
