/*
 * Shows the user's referral link and offers three ways to pass it on: copying it, opening WhatsApp
 * with a ready message, or sharing a drawn picture. Copying and picture sharing both go through
 * one useAction, whose ok text is shown in the status line at the foot of the card. The picture
 * path falls back step by step, from sharing to saving to sending the words alone.
 */
import { Copy, Image, MessageCircle } from 'lucide-react';
import type { Referrals } from '../../../contract/team.ts';
import { copyText } from '../../frame/copy.ts';
import { PRODUCT } from '../../frame/product.ts';
import { saveOrShareBlob, sharePicture, shareText } from '../../frame/share.ts';
import { Button, buttonLook } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { controlLook } from '../../kit/Field.tsx';
import { canvasToPng } from '../../kit/png.ts';
import { useAction } from '../../kit/useAction.ts';

/**
 * The same file name is used whether the picture is shared or saved.
 */
const FILE = 'kavro-refer.png';
const NAME = PRODUCT.toUpperCase();
const TITLE = `Join ${NAME}`;
/**
 * Ends in a colon because the link follows it directly in the message.
 */
const INVITATION = `Join me on ${NAME} for recharge, bills, PAN card and more. Register with my link:`;
const COPIED = 'Link copied.';

/** Gives what is left to say. Where no picture can be made or sent, the words go alone. */
async function sharePoster({ name, code, link, refer_rate }: Referrals): Promise<string> {
  // Loading the drawing code, drawing, converting and sending all sit in one try, so a failure in
  // any of them leads to the words alone.
  try {
    // Imported on demand, so the drawing code is loaded only once somebody shares a picture.
    const { drawReferPoster } = await import('../../documents/drawing/poster.ts');
    const png = await canvasToPng(await drawReferPoster({ name, code, link, rate: Number(refer_rate) }));
    // An empty string means there is nothing left to tell the user.
    if (await sharePicture(png, FILE, { title: TITLE, text: `${INVITATION} ${link}` })) return '';
    await saveOrShareBlob(png, FILE);
    return 'Picture saved. Send it with your link.';
  } catch {
    // Only a copied text needs a message, since the user could not see otherwise that it is on the
    // clipboard.
    return (await shareText(INVITATION, link, TITLE)) === 'copied' ? COPIED : '';
  }
}

export function LinkCard({ of }: { of: Referrals }) {
  const { link, code } = of;
  const { ok, busy, run } = useAction();
  // The copying is done before run is called, and run only receives the message to show. When it
  // did not work, the message tells how to copy by hand, and focusing the field selects the whole
  // link.
  async function copy() {
    const copied = await copyText(link);
    await run(() => (copied ? COPIED : 'Press and hold the link to copy it.'));
  }
  // The invitation and link are encoded for WhatsApp because a bare & or # in the link would cut
  // the message short. The status paragraph stays mounted while empty, so screen readers notice
  // when text appears in it.
  return (
    <Card
      title="Your referral link"
      note="Send this link to a friend. When they register with it, they are added under your referral."
    >
      <div className="grid grid-cols-1 gap-3">
        <div className="flex gap-2">
          <input
            readOnly
            aria-label="Your referral link"
            value={link}
            onFocus={(event) => event.target.select()}
            className={`${controlLook} min-w-0 text-ellipsis`}
          />
          <Button kind="plain" icon={Copy} onClick={copy}>
            Copy
          </Button>
        </div>
        <p className="text-dense text-soft">
          Your referral ID <b className="font-semibold text-ink">{code}</b>
        </p>
        <div className="flex flex-wrap gap-2 *:grow">
          <a
            href={`https://wa.me/?text=${encodeURIComponent(`${INVITATION} ${link}`)}`}
            target="_blank"
            rel="noreferrer"
            className={buttonLook()}
          >
            <MessageCircle aria-hidden className="size-5" />
            WhatsApp
          </a>
          <Button kind="plain" icon={Image} busy={busy} onClick={() => run(() => sharePoster(of))}>
            Share picture
          </Button>
        </div>
      </div>
      <p role="status" className="font-medium text-dense not-empty:mt-3">
        {ok}
      </p>
    </Card>
  );
}
