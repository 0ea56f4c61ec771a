/*
 * Shows the plain pieces of the kit side by side, grouped under titled `Shown` blocks: colours,
 * type, buttons, badges, icons, money, cards, messages and a QR code. Nothing here holds state or
 * loads anything; every piece gets fixed props, so the same picture comes back at each render.
 * Handlers such as `onClick` and `onRetry` are empty functions, there so that the piece is drawn
 * in the form that has a handler. A new variant of a piece needs one more line in the matching
 * block.
 */
import { Download, Gamepad2, RefreshCw, Smartphone, Tv, Wallet, X } from 'lucide-react';
import { Badge, StatusPill } from '../kit/Badge.tsx';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { EmptyState } from '../kit/EmptyState.tsx';
import { ErrorState } from '../kit/ErrorState.tsx';
import { Facts } from '../kit/Facts.tsx';
import { IconTile, Logo } from '../kit/Icon.tsx';
import { IconButton } from '../kit/IconButton.tsx';
import { ListRow } from '../kit/ListRow.tsx';
import { ErrorBox, SuccessBox, WarningBox } from '../kit/MessageBox.tsx';
import { MoneyText } from '../kit/MoneyText.tsx';
import { QrCode } from '../kit/QrCode.tsx';
import { SkeletonRows } from '../kit/Skeleton.tsx';
import { LoadingBlock, Spinner } from '../kit/Spinner.tsx';
import { Shown } from './Shown.tsx';

/**
 * Each name serves three times: as React key, as the caption under the sample, and as a CSS
 * variable, so `ok` paints with `var(--ok)`. Names must therefore be unique and spelled like the
 * variable without its two dashes. A name without a variable raises no error: the background falls
 * back to transparent and just the bordered box is left. The colour goes in by `style` because
 * Tailwind finds class names as whole text in the source and would miss one put together at run
 * time. Twelve names fill two rows of the six columns.
 */
const COLORS = ['page', 'card', 'sunk', 'line', 'edge', 'ink', 'soft', 'faint', 'brand', 'ok', 'wait', 'bad'];

/**
 * The amounts tell one story: a recharge of 299 less a commission of 7.47 costs 291.53, and
 * 12480.50 less 291.53 leaves the 12,188.97 among the facts. They are typed by hand, some as
 * numbers for `MoneyText` and some as finished text, so a change to one must be carried to the
 * others. `ListRow` stands in three forms: with `to`, with `onClick`, and with neither. The status
 * words are also the React keys of their pills, so none may come twice. The long biller name is
 * there to make a value wrap in a narrow card.
 */
export const Basics = () => (
  <>
    <Shown title="Colours and type">
      <div className="grid grid-cols-6 gap-2 text-faint text-xs">
        {COLORS.map((name) => (
          <span key={name}>
            <span
              className="mb-1 block h-9 rounded-small border border-line"
              style={{ background: `var(--${name})` }}
            />
            {name}
          </span>
        ))}
      </div>
      <div>
        <MoneyText value={12480.5} size="hero" />
        <p className="font-semibold text-2xl">Recharge successful</p>
        <p className="font-semibold text-xl">Recharges</p>
        <p className="font-semibold text-lg">Recharge &amp; bill payments</p>
        <p>Unlimited calls, 100 SMS a day</p>
        <p className="text-soft">Check the number, operator and amount.</p>
        <p className="text-faint text-sm">Jio Prepaid · West Bengal</p>
      </div>
    </Shown>

    <Shown title="Buttons">
      <Button size="large" full>
        Confirm &amp; pay ₹291.53
      </Button>
      <div className="flex flex-wrap gap-2">
        <Button icon={RefreshCw}>Live view</Button>
        <Button kind="plain" icon={Download}>
          Export
        </Button>
        <Button kind="danger">Fail and refund…</Button>
        <Button kind="grave">Fail and refund ₹199.00</Button>
        <Button kind="quiet">Home</Button>
      </div>
      <div className="flex flex-wrap items-center gap-2">
        <Button disabled>Proceed</Button>
        <Button busy>Paying</Button>
        <Button kind="plain" busy>
          Checking
        </Button>
        <Button kind="plain" size="small">
          Small
        </Button>
        <IconButton icon={X} label="Close" className="bg-sunk" />
        <IconButton icon={RefreshCw} label="Refresh" disabled />
      </div>
    </Shown>

    <Shown title="Badges, icons and money">
      <div className="flex flex-wrap gap-2">
        {['success', 'pending', 'failed', 'draft'].map((status) => (
          <StatusPill key={status} s={status} />
        ))}
        <Badge tone="brand">Popular</Badge>
      </div>
      <div className="flex flex-wrap items-center gap-3">
        <IconTile icon={Smartphone} />
        <IconTile icon={Tv} color="#4338ca" />
        <IconTile icon={Gamepad2} color="#15803d" />
        <Logo name="Jio" color="#1e3a8a" />
        <Logo name="Corner Shop" />
        <Spinner dark />
      </div>
      <div className="flex flex-wrap gap-6">
        <MoneyText value={299} />
        <MoneyText value={4215} size="large" />
        <MoneyText value={7.47} side="credit" />
        <MoneyText value={291.53} side="debit" />
      </div>
    </Shown>

    <Shown title="Cards and lists">
      <Card
        title="Recharge & bill payments"
        note="Mobile, DTH, FASTag & electricity"
        action={<Badge tone="brand">New</Badge>}
      >
        <Facts
          rows={[
            ['Reference', 'BR00091827364'],
            ['Wallet balance', '₹12,188.97'],
            ['Biller', 'West Bengal State Electricity Distribution Company Limited'],
            ['Your commission', <MoneyText key="" value={7.47} side="credit" />],
          ]}
        />
      </Card>
      <Card>
        <ListRow
          icon={<IconTile icon={Wallet} size={40} />}
          title="Wallet ledger"
          note="Every movement"
          to="/kit"
        />
        <ListRow
          icon={<IconTile icon={Tv} size={40} color="#4338ca" />}
          title="DTH"
          end="12"
          onClick={() => {}}
        />
        <ListRow title="Version" end="1.0.0" />
      </Card>
    </Shown>

    <Shown title="Waiting, nothing, failure">
      <SkeletonRows rows={2} />
      <LoadingBlock />
      <Card>
        <EmptyState
          title="No recharges today"
          text="Your first one will stand here."
          action={<Button>New recharge</Button>}
        />
      </Card>
      <Card>
        <ErrorState msg="The server took too long to answer." onRetry={() => {}} />
      </Card>
      <ErrorBox msg="Your wallet has ₹120.00 and this recharge needs ₹291.53. Add money first, then try again." />
      <SuccessBox msg="Saved." />
      <WarningBox>Your KYC is not complete.</WarningBox>
    </Shown>
    <Shown title="QR code">
      <QrCode text="upi://pay?pa=shop@bank.example" label="A payment as a QR code" width={200} />
    </Shown>
  </>
);
