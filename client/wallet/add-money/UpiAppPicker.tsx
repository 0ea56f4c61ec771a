/*
 * Offers the ways to pay one UPI order: links into payment apps, a QR code to scan, or the
 * gateway's own page. The order decides which of them appear, and appsOf reduces its links to the
 * usable ones. Nothing here learns whether the payment went through.
 */
import { ShieldCheck } from 'lucide-react';
import { UPI_APP_LINKS, type UpiAppLink, type UpiAppOrder } from '../../../contract/top-ups.ts';
import { inNativeShell } from '../../frame/native.ts';
import { openPaymentPage } from '../../frame/payment-page.ts';
import { keepForReturn } from '../../frame/token.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { formatMoney } from '../../kit/format.ts';
import { Logo } from '../../kit/Icon.tsx';
import { useInView } from './useInView.ts';

/**
 * The Record type demands a name for each link key, so a new key in the contract does not compile
 * until it is named here.
 */
const NAMES: Record<UpiAppLink, string> = {
  phonepe_link: 'PhonePe',
  gpay_link: 'Google Pay',
  paytm_link: 'Paytm',
  bhim_link: 'Other UPI app',
  amazonpay_link: 'Amazon Pay',
  cred_link: 'CRED',
};

/** The gateway names every app, and gives those that it cannot open an address that says so. */
function appsOf(order: UpiAppOrder) {
  // A missing int_permit allows the apps. Otherwise it has to begin with "allow" in upper or lower
  // case: "Allowed" passes, "Not allowed" gives no apps.
  if (order.int_permit && !/^allow/i.test(order.int_permit)) return [];
  // The order of UPI_APP_LINKS is the order on screen. The picture's path comes from the key, so
  // gpay_link leads to /upiapps/gpay.png. Entries without a link are dropped, as are those
  // pointing to the unsupported address.
  return UPI_APP_LINKS.map((key) => ({
    name: NAMES[key],
    link: order[key] ?? '',
    picture: `/upiapps/${key.replace('_link', '')}.png`,
  })).filter(({ link }) => link && !/\/api\/unsupported/i.test(link));
}

export function UpiAppPicker({ order, amount }: { order: UpiAppOrder; amount: string }) {
  const { qr_image, payment_url } = order;
  const apps = appsOf(order);
  const section = useInView();

  // The QR code is left out in the native shell, where it would be on the very phone that has to
  // scan it. The payment page is offered only when no app link is left. Each app link calls
  // keepForReturn before the browser follows it.
  return (
    <Card
      ref={section}
      title={`Pay ${formatMoney(amount)} with a UPI app`}
      note="Tap your app, approve the payment, then come back here"
      className="animate-rise"
    >
      <div className="grid grid-cols-1 gap-4">
        {apps.length > 0 && (
          <div className="grid grid-cols-[repeat(auto-fit,minmax(64px,1fr))] gap-1">
            {apps.map(({ name, link, picture }) => (
              <a
                key={name}
                href={link}
                onClick={keepForReturn}
                className="grid content-start justify-items-center gap-1.5 rounded-field py-2 text-center font-medium text-sm transition hover:bg-sunk"
              >
                <Logo name={name} src={picture} size={52} />
                {name}
              </a>
            ))}
          </div>
        )}
        {!inNativeShell && qr_image && (
          <figure className="grid justify-items-center gap-1.5 text-dense text-soft">
            <img src={qr_image} alt="UPI QR code" width={176} height={176} className="bg-white" />
            <figcaption>Scan with any UPI app on your phone</figcaption>
          </figure>
        )}
        {payment_url && apps.length === 0 && (
          <Button size="large" onClick={() => openPaymentPage(payment_url)}>
            Open the payment page
          </Button>
        )}
        <p className="flex gap-2 text-faint text-sm">
          <ShieldCheck aria-hidden className="size-5 shrink-0 text-ok" />
          <span>
            <b className="block font-semibold text-soft">Secure UPI payment</b>
            Your wallet is credited automatically after the payment - no need to refresh
          </span>
        </p>
      </div>
    </Card>
  );
}
