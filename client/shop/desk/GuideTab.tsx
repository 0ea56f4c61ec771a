/*
 * Explains the shop to the office staff: the way of the money, which percentage counts and what
 * each tab is for. The long texts are fixed, while the shares, the payment mode and the limits are
 * filled in from the rules passed in. The same rules go to the Calculator, so its example agrees
 * with the figures beside it.
 */
import type { ShopRules } from '../../../contract/shop-desk.ts';
import { Card } from '../../kit/Card.tsx';
import { formatMoney } from '../../kit/format.ts';
import { ListRow } from '../../kit/ListRow.tsx';
import { Calculator } from './Calculator.tsx';
import { UP_LINE } from './desk.ts';

/**
 * Pairs of title and text, shown as a numbered list, so their order here is the order of the
 * steps. The title is also the React key and must differ from the others. Times and conditions in
 * these texts do not follow the rules, so a change in how payment works needs a change of wording
 * here too.
 */
const FLOW = [
  [
    'Customer taps a shop',
    "We save the visit with the customer's id (sub id) and open the store through our Cuelinks link.",
  ],
  [
    'Customer buys on the store',
    'The store tells Cuelinks about the order. We read it every few minutes (or at once with the postback) and it shows in Sales as pending.',
  ],
  [
    'Store confirms the order',
    'After the return period (often 30 to 90 days) Cuelinks marks it payable. Only now does money count. A cancelled or returned order becomes rejected and nobody is paid.',
  ],
  [
    'Commission is split',
    'Cuelinks pays us a commission on the confirmed order. The customer gets the share % of it, and each up-line (distributor, super distributor ...) gets the % set for its type. All of it comes out of the same commission; we keep the rest.',
  ],
  [
    'Cashback reaches the wallet',
    'Paid once, rounded down to the paisa, as a wallet credit. If it is below the smallest cashback it is not paid. A repeated update never pays twice.',
  ],
];

/**
 * Each key is both the title of a row and, in lower case, the tab its link opens: Overview leads
 * to ?tab=overview. Renaming a key therefore moves the link as well.
 */
const TABS = {
  Overview:
    'visits, sales, commission, our profit, journey funnel, best shops, categories, top customers, daily chart',
  Shops:
    'switch on or off, share %, order and text for one shop, a ticked group, a whole category or a whole search; visits and sales for each shop',
  Sales:
    'every sale with status, commission and share; Pay now, Skip, give an unmatched sale to a customer; CSV download',
  Clicks: 'who opened which shop and when (to answer a customer who says the sale is missing)',
  Setup:
    'key, postback, master switch, roles, share, smallest and largest cashback, automatic or manual payment, daily visit limit',
};

export function GuideTab({ rules }: { rules: ShopRules }) {
  const { pct, up, auto_pay, max_credit, min_credit, hold_days } = rules;
  // Keeps the order of UP_LINE and drops the types whose share is missing or 0. With 2 for one
  // type and 0 for the next, just the first appears, as its label and "2%". When none is left, the
  // text below says "none set".
  const team = UP_LINE.filter(({ usertype }) => up[usertype]).map(
    ({ usertype, label }) => `${label} ${up[usertype]}%`,
  );
  // Two of the rules read specially here: a max_credit of 0 means no cap and shows as "none", and
  // hold_days is mentioned only with automatic payment and above 0, because the hold is described
  // as a delay of that payment.
  return (
    <div className="grid grid-cols-1 gap-3 split:grid-cols-2">
      <Card title="How the money flows">
        <ol className="grid list-decimal gap-3 pl-5 text-dense marker:font-semibold marker:text-brand">
          {FLOW.map(([title, text]) => (
            <li key={title}>
              <b className="block font-semibold">{title}</b>
              <span className="text-soft">{text}</span>
            </li>
          ))}
        </ol>
      </Card>
      <Calculator rules={rules} />
      <Card title="Which percentage is used?">
        <ul className="grid list-disc gap-2 pl-5 text-dense text-soft [&_b]:font-semibold [&_b]:text-ink">
          <li>
            Every shop starts with the <b>default share: {pct}%</b> (Setup tab).
          </li>
          <li>
            A shop (or a whole category, from the Shops tab) can have its <b>own share</b>. It beats the
            default.
          </li>
          <li>
            Team commission now: <b>{team.join(', ') || 'none set'}</b>. Every up-line of that type above the
            buying customer gets it (a retailer under a distributor under a super distributor pays both).
          </li>
          <li>
            The share is read at the moment of payment, so changing it affects sales that are still waiting,
            never the ones already paid.
          </li>
          <li>The "customer gets" tag on each shop shows the percentage that will really be used.</li>
          <li>
            Payment mode now:{' '}
            <b>
              {auto_pay
                ? 'automatic (pays as soon as the store confirms)'
                : 'manual (you press Pay on each sale)'}
            </b>
            . Cap on one sale: <b>{max_credit > 0 ? formatMoney(max_credit) : 'none'}</b>. Smallest cashback:{' '}
            <b>{formatMoney(min_credit)}</b>.
            {auto_pay && hold_days > 0 && ` A confirmed sale is first held for ${hold_days} day(s).`}
          </li>
        </ul>
      </Card>
      <Card title="What you can track and control">
        {Object.entries(TABS).map(([tab, note]) => (
          <ListRow key={tab} title={tab} note={note} to={`?tab=${tab.toLowerCase()}`} />
        ))}
      </Card>
    </div>
  );
}
