/*
 * Draws one promo code as a card: its state, benefit, conditions, usage figures, meters against
 * its limits and a row of buttons. The card keeps no state of its own. Buttons that alter the code
 * call `changes`, Edit and Copy hand a filled form to `onEdit`, and Test and Report pass the code
 * to `onShow`. Without `changes` just the last two remain.
 */
import { members_of, promo_rupees, promoBenefitText } from '../../../contract/promo.ts';
import type { ListedPromo, PromoOptions } from '../../../contract/promo-desk.ts';
import { agoText } from '../../kit/ages.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Bar } from '../../kit/Bar.tsx';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { formatCount } from '../../kit/format.ts';
import type { PromoChanges } from './changes.ts';
import { type PromoForm, promoFormFromRow } from './form.ts';
import { nameIn, promoCodeState, STATES } from './words.ts';

/**
 * Everything a card needs besides its code, so that a list can take these props once and pass them
 * on to each card.
 */
export interface CardProps {
  options: PromoOptions;
  /** Null for staff, who only look. */
  changes: PromoChanges | null;
  /**
   * Edit passes the code's own form. Copy passes the same form with `id` 0 and an empty code,
   * which the form treats as a new code that still needs a name.
   */
  onEdit: (form: PromoForm) => void;
  onShow: (tab: 'test' | 'report', code: ListedPromo) => void;
}

export function CodeCard({ code, options, changes, onEdit, onShow }: CardProps & { code: ListedPromo }) {
  // The state is worked out from the code, and its entry gives the edge colour, the badge tone and
  // the label together, so the three agree.
  const state = STATES[promoCodeState(code)];
  // Conditions to show as badges. One that does not apply leaves false or an empty value, which is
  // skipped when the badges are drawn. User types share a single badge, joined by '/', and the end
  // keeps its first ten characters, which leaves out the time. The text is also the React key, so
  // two marks should not read the same.
  const marks = [
    ...members_of(code.services).map((id) => nameIn(options.services, id)),
    code.first_only === 1 && 'First order',
    code.kyc_only === 1 && 'KYC',
    members_of(code.usertypes).join('/'),
    code.ends_at && `Ends ${code.ends_at.slice(0, 10)}`,
  ];
  // Pairs of a figure and the words under it. With 40 uses, 3 of them today, the first reads '40'
  // over 'used · 3 today'; with none today the second half is left out.
  const figures = [
    [formatCount(code.uses), `used${code.uses_today > 0 ? ` · ${formatCount(code.uses_today)} today` : ''}`],
    [promo_rupees(code.given), 'bonus given'],
    [formatCount(code.customers), 'customers'],
    [formatCount(code.applied), 'applied'],
    [agoText(code.last_use), 'last use'],
  ];
  // Name, amount used, limit and the function that writes both. A meter is drawn only for a limit
  // above 0, which also keeps `used / most` from dividing by zero. A budget of 1000 with 250 given
  // fills the bar to 0.25. `as const` keeps the tuples' types, so that `write` stays callable.
  const meters = [
    ['Budget', Number(code.given), Number(code.budget), promo_rupees],
    ['Uses', code.uses, code.total_limit, formatCount],
  ] as const;
  // The label also picks the look: a button named exactly 'Delete' gets the danger style. Renaming
  // it means changing this test too. The row below offers Delete only while the code has no uses.
  const button = (name: string, onClick: () => void, disabled = false) => (
    <Button kind={name === 'Delete' ? 'danger' : 'plain'} size="small" {...{ onClick, disabled }}>
      {name}
    </Button>
  );
  return (
    <Card aria-label={code.code} className={`grid grid-cols-1 gap-3 border-l-4 ${state.edge}`}>
      <div>
        <div className="flex flex-wrap items-center gap-2">
          <h3 className="wrap-anywhere font-semibold text-lg">{code.code}</h3>
          <Badge tone={state.tone}>{state.label}</Badge>
          {code.tag && <Badge tone="brand">{code.tag}</Badge>}
          {code.is_public === 1 && <Badge>Public</Badge>}
          <b className="ml-auto font-semibold text-brand">{promoBenefitText(code)}</b>
        </div>
        <p className="wrap-anywhere text-dense text-soft">
          {code.title || <span className="text-faint">No title</span>}
          {code.note && ` · ${code.note}`}
        </p>
      </div>
      <div className="flex flex-wrap gap-1.5">
        {marks.map((mark) => mark && <Badge key={mark}>{mark}</Badge>)}
      </div>
      <div className="grid grid-cols-3 gap-2 wide:grid-cols-5">
        {figures.map(([figure, name]) => (
          <p key={name} className="text-faint text-sm">
            <b className="block font-semibold text-base text-ink tabular-nums">{figure}</b> {name}
          </p>
        ))}
      </div>
      {meters.map(
        ([name, used, most, write]) =>
          most > 0 && (
            <p key={name} className="text-sm text-soft tabular-nums">
              {name} {write(used)} of {write(most)}
              <Bar part={used / most} />
            </p>
          ),
      )}
      <div className="flex flex-wrap gap-2">
        {changes && (
          <>
            {code.active === 1
              ? button('Switch OFF', () => changes.switchOff(code), changes.busy)
              : button('Switch ON', () => changes.switchOn(code), changes.busy)}
            {button('Edit', () => onEdit(promoFormFromRow(code)))}
            {button('Copy', () => onEdit({ ...promoFormFromRow(code), id: 0, code: '' }))}
            {button('Extend', () => changes.extend(code), changes.busy)}
          </>
        )}
        {button('Test', () => onShow('test', code))}
        {button('Report', () => onShow('report', code))}
        {changes && code.uses === 0 && button('Delete', () => changes.remove(code))}
      </div>
    </Card>
  );
}
