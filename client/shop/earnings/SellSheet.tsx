/*
 * Lets a member sell from a store: it asks the service for a ready message with the link, then
 * offers two ways to send it. One leads to a form for a single mobile number, which builds SMS and
 * WhatsApp links; the other hands the message to the share function of the frame. Both use the
 * same loaded text, so changing between them asks for nothing new. The sheet stays open unless
 * sharing reports that it was done.
 */
import { Smartphone, Users } from 'lucide-react';
import { useState } from 'react';
import { is_mobile } from '../../../contract/numbers.ts';
import { callApi } from '../../frame/api.ts';
import { inNativeShell } from '../../frame/native.ts';
import { shareText } from '../../frame/share.ts';
import { Button, buttonLook } from '../../kit/Button.tsx';
import { whatsAppLink } from '../../kit/contact-links.ts';
import { IconTile } from '../../kit/Icon.tsx';
import { ListRow } from '../../kit/ListRow.tsx';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import { typedMobile } from '../../kit/mobile-number.ts';
import { Spinner } from '../../kit/Spinner.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import type { Offered } from '../browse/counter.ts';
import { StoreSheet } from '../browse/ProductSheet.tsx';

/** Makes the member's link to a store, and hands its message to one customer or to any app. */
export function SellSheet({ store, onClose }: { store: Offered; onClose: () => void }) {
  // The deal goes along as an empty string when the store was offered without one. Until text or
  // an error arrives, the sheet shows the spinner.
  const { data, error } = useLoad(() =>
    callApi<{ text: string }>('shop', 'share', { id: store.id, deal: store.deal_id ?? '', _quiet: true }),
  );
  // Swaps the two choices for the number form. Going back removes the form, and the number typed
  // there goes with it.
  const [toCustomer, setToCustomer] = useState(false);
  const [copied, setCopied] = useState(false);

  // A result of "copied" keeps the sheet open, because the member still has to read that the link
  // must be pasted. "shared" closes it. Any other result leaves the choices in place and takes
  // away an earlier "Link copied" message.
  async function share(text: string) {
    const how = await shareText(text, undefined, `Shop at ${store.name}`);
    setCopied(how === 'copied');
    if (how === 'shared') onClose();
  }
  return (
    <StoreSheet store={store} title={`Sell ${store.name}`} onClose={onClose}>
      <div className="grid grid-cols-1 gap-3">
        <ErrorBox msg={error} />
        {!data && !error && (
          <p role="status" className="flex min-h-48 items-center justify-center gap-2 text-soft">
            <Spinner dark /> Making your link...
          </p>
        )}
        {data && toCustomer && <ToCustomer text={data.text} onBack={() => setToCustomer(false)} />}
        {data && !toCustomer && (
          <>
            <p className="text-dense text-soft">
              Send your link. When someone buys through it and the store confirms the order, you earn your
              usual cashback, and your upline earns theirs.
            </p>
            <div>
              <ListRow
                icon={<IconTile icon={Smartphone} size={40} />}
                title="Share with customer"
                note="Send it to one mobile number by SMS or WhatsApp"
                onClick={() => setToCustomer(true)}
              />
              <ListRow
                icon={<IconTile icon={Users} size={40} />}
                title="Share in your network"
                note="Send to any group, friend or app"
                onClick={() => share(data.text)}
              />
            </div>
            <SuccessBox msg={copied ? 'Link copied. Paste it in any app.' : ''} />
          </>
        )}
      </div>
    </StoreSheet>
  );
}

/**
 * Expects the ten digits without a country code, and puts 91 in front in the links that it writes
 * out itself. The names of the returned entries serve as button labels, in this order.
 */
function waysTo(number: string, message: string) {
  // Without encoding, an ampersand or line break in the message would break the link: "Hi & bye"
  // has to travel as "Hi%20%26%20bye".
  const text = encodeURIComponent(message);
  // The two families of phones take the SMS body differently: after an ampersand on Apple devices,
  // after a question mark elsewhere.
  const isApple = /iPhone|iPad|iPod/.test(navigator.userAgent);
  // Inside the native shell the whatsapp: scheme goes straight to the app. In a browser a web link
  // is used, in a new tab so that the shop stays open.
  return {
    SMS: { href: isApple ? `sms:+91${number}&body=${text}` : `smsto:+91${number}?body=${text}` },
    WhatsApp: inNativeShell
      ? { href: `whatsapp://send?phone=91${number}&text=${text}` }
      : { href: `${whatsAppLink(number)}?text=${text}`, target: '_blank', rel: 'noreferrer' },
  };
}

/**
 * The links are worked out on every render, even for a half typed number, but become real anchors
 * only once is_mobile accepts it. Before that, disabled buttons hold their places.
 */
function ToCustomer({ text, onBack }: { text: string; onBack: () => void }) {
  const [number, setNumber] = useState('');
  // The earlier value is passed along with the typed one, so typedMobile can judge the change and
  // not just the new text.
  const take = (typed: string) => setNumber(typedMobile(typed, number));
  return (
    <>
      <Button kind="quiet" size="small" onClick={onBack} className="-ml-3 justify-self-start">
        ← Back
      </Button>
      <TextField
        autoFocus
        label="Customer mobile number"
        prefix="+91"
        inputMode="numeric"
        autoComplete="off"
        placeholder="10 digit number"
        value={number}
        onChange={take}
      />
      <div className="grid grid-cols-2 gap-2">
        {Object.entries(waysTo(number, text)).map(([name, link]) =>
          is_mobile(number) ? (
            <a key={name} {...link} className={buttonLook({ kind: name === 'SMS' ? 'plain' : 'main' })}>
              {name}
            </a>
          ) : (
            <Button key={name} disabled>
              {name}
            </Button>
          ),
        )}
      </div>
      <p className="wrap-anywhere whitespace-pre-line rounded-field bg-sunk px-3.5 py-3 text-dense">{text}</p>
      <p className="text-faint text-sm">
        Your phone's own SMS or WhatsApp opens with the message ready. You press send there.
      </p>
    </>
  );
}
