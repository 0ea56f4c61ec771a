/*
 * Shows what opens over the page: sheets, a question, a question with PIN, a menu, a tooltip and
 * toasts. A single state value names the open sheet or dialog; buttons and a menu entry set it,
 * and `close` empties it. Toasts are called directly and the tooltip wraps its button, so neither
 * touches that state. All texts and amounts are fixed, and confirming a question changes no data.
 */
import { Ellipsis, Info, Printer, Share2, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { pause } from '../frame/pause.ts';
import { Button } from '../kit/Button.tsx';
import { ConfirmDialog } from '../kit/ConfirmDialog.tsx';
import { Facts } from '../kit/Facts.tsx';
import { Logo } from '../kit/Icon.tsx';
import { IconButton } from '../kit/IconButton.tsx';
import { Menu } from '../kit/Menu.tsx';
import { PinSheet } from '../kit/PinSheet.tsx';
import { Sheet } from '../kit/Sheet.tsx';
import { Tooltip } from '../kit/Tooltip.tsx';
import { toast } from '../kit/toast.ts';

/**
 * The four overlays stand beside the buttons and not inside them, so one dialog can have several
 * openers: Question and the menu's Remove… both lead to `confirm`.
 */
export function Overlays() {
  // One value instead of four flags, so two of these can't be open together: setting another name
  // closes the one before. The union type catches a misspelled name.
  const [open, setOpen] = useState<'' | 'sheet' | 'long' | 'confirm' | 'pin'>('');
  // Clears the value whichever overlay is open, so all of them can share it.
  const close = () => setOpen('');
  // The sheets and the confirm dialog stay mounted and are told by `open` whether to show.
  // `PinSheet` is mounted just while its name is set, so whatever state it holds is gone after
  // closing and it starts afresh next time. Its `onConfirm` closes it by calling `close`, while
  // the one of the confirm dialog merely returns the promise of `pause`, which stands in for a
  // request under way. The long sheet has 30 numbered paragraphs to make it scroll; their index
  // can be the key because the list never changes.
  return (
    <section className="grid grid-cols-1 gap-2">
      <h2 className="font-semibold text-xl">Over the page</h2>
      <div className="flex flex-wrap gap-2">
        <Button kind="plain" onClick={() => setOpen('sheet')}>
          Sheet
        </Button>
        <Button kind="plain" onClick={() => setOpen('long')}>
          Long sheet
        </Button>
        <Button kind="plain" onClick={() => setOpen('confirm')}>
          Question
        </Button>
        <Button kind="plain" onClick={() => setOpen('pin')}>
          Question with PIN
        </Button>
        <Button kind="plain" onClick={() => toast('Order ID copied')}>
          Toast
        </Button>
        <Button kind="plain" onClick={() => toast('Could not copy', 'bad')}>
          Bad toast
        </Button>
        <Menu
          trigger={<IconButton icon={Ellipsis} label="More" />}
          entries={[
            { label: 'Share', icon: Share2, onSelect: () => toast('Shared') },
            { label: 'Print', icon: Printer, onSelect: () => {}, disabled: true },
            { label: 'Remove…', icon: Trash2, onSelect: () => setOpen('confirm'), danger: true },
          ]}
        />
        <Tooltip text="Asked every two minutes until the provider answers">
          <IconButton icon={Info} label="About waiting orders" />
        </Tooltip>
      </div>

      <Sheet
        open={open === 'sheet'}
        onClose={close}
        icon={<Logo name="Jio" color="#1e3a8a" />}
        title="Jio prepaid"
        note="+91 98765 43210 · West Bengal"
        footer={
          <Button size="large" full onClick={close}>
            Confirm &amp; pay ₹291.53
          </Button>
        }
      >
        <p className="text-center font-semibold text-5xl">₹299</p>
        <p className="mt-1 mb-3 text-center text-soft">
          You pay <b className="text-ink">₹291.53</b> · your commission <b className="text-ok">₹7.47</b>
        </p>
        <Facts
          rows={[
            ['Operator', 'Jio'],
            ['Number', '98765 43210'],
            ['Wallet balance', '₹12,480.50'],
          ]}
        />
      </Sheet>

      <Sheet open={open === 'long'} onClose={close} title="Notice">
        {Array.from({ length: 30 }, (_, at) => (
          <p key={at} className="py-2">
            {at + 1}. Recharges of some operators take longer this evening. The money is safe in any case.
          </p>
        ))}
      </Sheet>

      <ConfirmDialog
        open={open === 'confirm'}
        onClose={close}
        title="Fail this recharge?"
        action="Fail and refund ₹839.67"
        danger
        onConfirm={() => pause(1200)}
      >
        Mobile Point gets ₹839.67 back into its wallet. No commission was paid yet. If the operator still
        delivers, the loss is yours.
      </ConfirmDialog>

      {open === 'pin' && (
        <PinSheet
          title="Reset the PIN"
          question="Reset the PIN of RT5820417?"
          effect="The old one stops working at once."
          action="Reset PIN"
          onConfirm={async () => close()}
          onClose={close}
        />
      )}
    </section>
  );
}
