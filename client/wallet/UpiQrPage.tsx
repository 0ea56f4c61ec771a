/*
 * Makes a UPI payment QR from what a shop owner types and lets them share or download it as a
 * picture. The typed fields are turned into a link on every render, and that link steers the rest:
 * without one there is no QR card, no buttons and nothing is remembered. The picture is drawn from
 * the link when a button is pressed. The UPI ID alone is kept in the device's own store for the
 * next visit.
 */
import { Download, Share2 } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useAuth } from '../frame/session.tsx';
import { saveResultMessage, saveToDocuments, sharePicture } from '../frame/share.ts';
import { ownStore } from '../frame/storage.ts';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { Outcome } from '../kit/Outcome.tsx';
import { canvasToPng } from '../kit/png.ts';
import { QrCode } from '../kit/QrCode.tsx';
import { qrCanvas } from '../kit/qr.ts';
import { TextField } from '../kit/TextField.tsx';
import { typedDecimal } from '../kit/typed-decimal.ts';
import { useAction } from '../kit/useAction.ts';
import { fixedAmount, type ShopQr, upiLink } from './shop-qr.ts';

/**
 * Under another key, the IDs kept so far would no longer be found.
 */
const KEPT_ID = 'kavro_my_upi';
const FILE = 'my-upi-qr.png';
/**
 * Used for the code on the screen and for the saved picture, so that both look alike.
 */
const LOOK = { width: 280, margin: 2, dark: '#0e1724' };

const picture = async (link: string) => canvasToPng(await qrCanvas(link, LOOK));

const download = async (png: Blob) => saveResultMessage(await saveToDocuments(png, FILE));

/** A share that the person gave up, or that failed, says nothing. */
async function share(png: Blob, name: string): Promise<string> {
  const text = `Pay ${name || 'me'} using any UPI app`;
  // A rejected share is turned into true, the same as one that went through, so no download
  // follows it. Only a false answer leads on to saving the file, and the message then comes from
  // there.
  const offered = await sharePicture(png, FILE, { title: 'Pay me with UPI', text }).catch(() => true);
  return offered ? '' : download(png);
}

export default function UpiQr() {
  const { user } = useAuth();
  // The function form reads the store on the first render only. The name is the shop's, or the
  // owner's if that is empty, cut to the 40 characters that its field allows.
  const [typed, setTyped] = useState<ShopQr>(() => ({
    id: ownStore.get(KEPT_ID) ?? '',
    name: (user?.shop_name || user?.owner_name || '').slice(0, 40),
    amount: '',
    note: '',
  }));
  // Gives a text field its value and change handler in one spread. Only the amount is passed
  // through typedDecimal; the other fields keep what was typed, spaces included, and are trimmed
  // further down.
  const field = (key: keyof ShopQr) => ({
    value: typed[key],
    onChange: (value: string) =>
      setTyped({ ...typed, [key]: key === 'amount' ? typedDecimal(value) : value }),
  });
  const { run, err, ok } = useAction();
  // An empty result means that the input makes no valid link. The ID field complains only if
  // something is typed in it, so a blank form shows no error.
  const link = upiLink(typed);
  const [id, name, amount] = [typed.id.trim(), typed.name.trim(), fixedAmount(typed.amount)];

  // An ID is stored only once it yields a link, so a half-typed or emptied field does not
  // overwrite the last good one.
  useEffect(() => {
    if (link) ownStore.set(KEPT_ID, id);
  }, [link, id]);

  return (
    <div className="grid grid-cols-1 items-start gap-3 wide:grid-cols-2">
      <Card className="grid grid-cols-1 gap-3">
        <p className="text-dense text-soft">
          Make a payment QR for your shop. Customers scan it with PhonePe, Google Pay, Paytm or any UPI app.
          It is drawn on your phone; nothing is saved on our server.
        </p>
        <TextField
          label="Your UPI ID"
          placeholder="name@bank"
          inputMode="email"
          autoCapitalize="none"
          spellCheck={false}
          error={id && !link ? 'That does not look like a UPI ID (example: shop@okaxis).' : undefined}
          {...field('id')}
        />
        <TextField label="Name shown to the payer" maxLength={40} {...field('name')} />
        <div className="grid grid-cols-2 items-end gap-3">
          <TextField
            label="Amount (optional)"
            inputMode="decimal"
            placeholder="any amount"
            maxLength={10}
            {...field('amount')}
          />
          <TextField label="Note (optional)" maxLength={40} {...field('note')} />
        </div>
      </Card>
      {link && (
        <Card className="grid animate-rise grid-cols-1 gap-3 text-center">
          <QrCode
            text={link}
            label="Your shop's UPI QR code"
            className="mx-auto overflow-hidden rounded-field"
            {...LOOK}
          />
          <p className="wrap-anywhere">
            <b className="block font-semibold text-xl">{name || 'Shop'}</b>
            <span className="text-soft">
              {id}
              {amount && ` · ₹${amount}`}
            </span>
          </p>
          <Outcome err={err} ok={ok} />
          <div className="grid grid-cols-2 gap-3">
            <Button icon={Share2} onClick={() => run(async () => share(await picture(link), name))}>
              Share
            </Button>
            <Button
              kind="plain"
              icon={Download}
              onClick={() => run(async () => download(await picture(link)))}
            >
              Download
            </Button>
          </div>
        </Card>
      )}
    </div>
  );
}
