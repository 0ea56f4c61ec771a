/*
 * Shows the links a member has shared: totals on top, then one card for each link with its clicks,
 * sales and earnings. The links and totals are props, and the figures are shown as received,
 * without adding up the cards. Sharing again goes through the sell function taken from the Counter
 * context, so this code opens no sheet itself.
 */
import { Link2, Share2 } from 'lucide-react';
import { use } from 'react';
import type { LinkTotals, SharedLink } from '../../../contract/shop.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { CopyButton } from '../../kit/CopyButton.tsx';
import { Counts } from '../../kit/Counts.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { counted, dateText, formatCount, formatMoney } from '../../kit/format.ts';
import { WarningBox } from '../../kit/MessageBox.tsx';
import { Counter } from '../browse/counter.ts';
import { StoreLogo } from '../StoreLogo.tsx';

/**
 * The totals may cover more links than the list holds. With totals.links at 130 and 100 links in
 * the list, the warning says that only the latest 100 are shown, which explains why the cards
 * don't add up to the totals.
 */
export const MyLinks = ({ links, totals }: { links: SharedLink[]; totals: LinkTotals }) => (
  <>
    <Card aria-label="All my links">
      <Counts
        className="grid-cols-3"
        counts={[
          ['Clicks', formatCount(totals.clicks), `${totals.today} today`],
          ['Sales', formatCount(totals.sales), `${totals.waiting} waiting`],
          ['Earned', formatMoney(totals.earned), counted(totals.links, 'link')],
        ]}
      />
    </Card>
    {links.length === 0 && (
      <EmptyState
        icon={Link2}
        title="No link yet."
        text={
          <>
            Tap <b>Sell</b> on any store, send the link, and every click and sale shows here.
          </>
        }
      />
    )}
    {totals.links > links.length && <WarningBox>Only the latest {links.length} are shown.</WarningBox>}
    <div className="grid grid-cols-1 gap-3 wide:grid-cols-2">
      {links.map((link) => (
        <LinkCard key={link.id} link={link} />
      ))}
    </div>
  </>
);

function LinkCard({ link }: { link: SharedLink }) {
  // Where the context gives no sell function, the card leaves out the "Share again" button and
  // still shows its figures.
  const { sell } = use(Counter);
  // Any status other than exactly "active" counts as paused: the badge says so and sharing again
  // is disabled.
  const active = link.status === 'active';
  // The address is shown without its http or https prefix, but the copy button gets the full one.
  // For sell, the link's own id is replaced by campaign_id, which must stay after the spread or
  // the link's id would be passed on instead.
  return (
    <Card aria-label={link.name} className="flex flex-col gap-3">
      <header className="flex items-center gap-3">
        <StoreLogo store={link} size={44} />
        <div className="min-w-0 flex-1">
          <h2 className="truncate font-semibold">{link.name}</h2>
          <p className="text-faint text-sm">Shared {dateText(link.created_at.slice(0, 10))}</p>
        </div>
        <Badge tone={active ? 'ok' : 'wait'}>{active ? 'Active' : 'Store paused'}</Badge>
      </header>
      <p className="flex items-center rounded-field bg-sunk pl-3 text-dense">
        <span className="wrap-anywhere flex-1">{link.url.replace(/^https?:\/\//, '')}</span>
        <CopyButton text={link.url} label="Copy link" />
      </p>
      <Counts
        className="grid-cols-[repeat(4,auto)]"
        counts={[
          ['Clicks', formatCount(link.clicks)],
          ['Today', formatCount(link.today)],
          ['Sales', formatCount(link.sales)],
          ['Earned', formatMoney(link.earned)],
        ]}
      />
      {link.sales > 0 && (
        <p className="text-sm text-soft">
          {link.waiting} waiting for the store · {link.paid} paid · {link.rejected} not paid
        </p>
      )}
      {sell && (
        <Button
          kind="plain"
          icon={Share2}
          disabled={!active}
          onClick={() => sell({ ...link, id: link.campaign_id })}
          className="mt-auto"
        >
          Share again
        </Button>
      )}
    </Card>
  );
}
