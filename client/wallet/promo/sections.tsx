/*
 * Lays out the form of a promo code in seven numbered sections. The controls find their values by
 * field name through the Editing context, so Sections must be rendered under its provider and
 * passes no values down. What is typed goes to the form through `set`, the form changes, and the
 * sections are drawn again from it. Some controls depend on the form itself: the kind of bonus and
 * the chosen services decide which of them appear. Hiding a control does not clear its field.
 */
import { Plus, Trash2 } from 'lucide-react';
import { use, useState } from 'react';
import { as_promo_code, type PromoStep } from '../../../contract/promo.ts';
import type { PromoOptions } from '../../../contract/promo-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Choices } from '../../kit/Choices.tsx';
import { daysAgo, monthEnd } from '../../kit/dates.ts';
import { IconButton } from '../../kit/IconButton.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { typedDecimal } from '../../kit/typed-decimal.ts';
import { inWords } from '../../kit/words.ts';
import { Amount, Count, Editing, Entry, Flag, Quick, Section, Ticked } from './fields.tsx';
import { RULE_DAYS } from './words.ts';

/**
 * Edits the steps that raise the bonus with the amount. The rows have no state of their own: each
 * figure is text in `slabs`, and a change, an added row or a removed one replaces the whole array
 * in the form. A new row starts with two empty texts. The rows stay in the order they were added,
 * as nothing here sorts them by amount.
 */
function Steps({ unit }: { unit: string }) {
  const { form, set } = use(Editing);
  const { slabs } = form;
  // This is a plain function that returns an element, not a component. A component declared inside
  // Steps would be a new type on each render, so React would rebuild the input and the cursor
  // would be lost after every character. `at` comes from the keys of `slabs`, so the step exists.
  // `with` copies the array and the spread copies the step, which leaves the form's current
  // objects unchanged; only the typed figure differs.
  const field = (at: number, key: keyof PromoStep, label: string) => (
    <TextField
      label={label}
      inputMode="decimal"
      className="flex-1"
      value={slabs[at]![key]}
      onChange={(typed) => set({ slabs: slabs.with(at, { ...slabs[at]!, [key]: typedDecimal(typed) }) })}
    />
  );
  return (
    <div className="col-span-full grid gap-2">
      <p className="font-medium text-dense text-soft">
        Steps by amount{' '}
        <span className="font-normal text-faint">
          Higher amount, higher bonus. Leave empty for one bonus.
        </span>
      </p>
      {[...slabs.keys()].map((at) => (
        <div key={at} className="flex items-end gap-2">
          {field(at, 'min', 'From ₹')}
          {field(at, 'value', `gives ${unit}`)}
          <IconButton
            icon={Trash2}
            label="Remove step"
            onClick={() => set({ slabs: slabs.toSpliced(at, 1) })}
          />
        </div>
      ))}
      <Button
        kind="plain"
        size="small"
        icon={Plus}
        className="justify-self-start"
        onClick={() => set({ slabs: [...slabs, { min: '', value: '' }] })}
      >
        Add step
      </Button>
    </div>
  );
}

/**
 * The search narrows the boxes shown, not the choice: Ticked changes the form's full list, so
 * operators ticked earlier stay ticked while hidden. The count in the hint comes from the form for
 * that reason and includes them. Name and type are searched together without regard to case, and
 * an empty search matches every operator.
 */
function Operators({ operators }: Pick<PromoOptions, 'operators'>) {
  // Local to this control, so the search is gone when the operators are hidden and shown again,
  // while the ticks live on in the form.
  const [q, setQ] = useState('');
  return (
    <Ticked
      name="operators"
      label="Operators / billers"
      hint={`none ticked = all (${use(Editing).form.operators.length} chosen)`}
      search={<SearchField placeholder="Search operator" value={q} onChange={setQ} className="my-1.5" />}
      of={operators
        .filter(({ name, type }) => `${name} ${type}`.toLowerCase().includes(q.toLowerCase()))
        .map(({ id, name, type }) => ({ id, name: `${name} · ${type}` }))}
    />
  );
}

/**
 * A chosen day counts to its last minute. The "T" and the missing seconds suit a datetime-local
 * input: "2028-02-29" gives "2028-02-29T23:59". The "No end" button empties the field directly
 * instead, because an empty day here would still leave the time behind.
 */
const until = (day: string) => ({ ends_at: `${day}T23:59` });

// biome-ignore format: one control a line
export function Sections({ options }: { options: PromoOptions }) {
  // `form` is read here to choose what to show. Gateways appear only when "addmoney" is ticked,
  // operators as soon as any other service is, so both can be on screen at once and neither is
  // when no service is ticked. The quick end dates pass negative numbers to daysAgo to reach
  // forward, -7 being a week ahead. The quick days use the ids of a rule, which count from Sunday:
  // "6" and "0" are the weekend, and spreading "12345" gives Monday to Friday.
  const { form, set } = use(Editing);
  // The unit labels the bonus and each step, and also decides on the field for the highest bonus,
  // which makes sense only for a percentage. Switching to a fixed bonus hides that field but keeps
  // its text, so it is back after switching again.
  const unit = form.btype === 'percent' ? '%' : '₹';
  return (
    <div>
      <Section at={1} title="Code & message" hint="What the customer types and reads">
        <Entry name="code" label="Code" keep={as_promo_code} placeholder="WELCOME50" />
        <Entry name="title" label="Title the customer sees" maxLength={80} placeholder="₹50 on your first Add Money" />
        <Entry name="info" label="Details (optional, shown with the code)" maxLength={200} />
        <Flag name="is_public" label="Show in the customer's offers" hint="Off = secret code, the customer must type it" />
      </Section>
      <Section at={2} title="What the customer gets" hint="Percent or rupees, steps by amount, limits on the bonus">
        <div className="col-span-full">
          <Choices label="Kind of bonus" columns={2} value={form.btype} onChange={(btype) => set({ btype })}
            options={[{ value: 'percent', label: '% of the amount' }, { value: 'flat', label: 'Fixed ₹' }]} />
        </div>
        <Amount name="value" label={`Bonus (${unit})`} />
        {unit === '%' && <Amount name="max_bonus" label="Highest bonus per order (₹)" placeholder="no limit" />}
        <Amount name="min_bonus" label="Lowest bonus per order (₹)" placeholder="none" />
        <Amount name="user_bonus_cap" label="One customer gets at most (₹, all uses)" placeholder="no limit" />
        <Steps unit={unit} />
      </Section>
      <Section at={3} title="Where it works" hint="Services, order amount, gateway, operator">
        <Ticked name="services" label="Services" of={options.services} />
        <Amount name="min_amount" label="Smallest order (₹)" />
        <Amount name="max_amount" label="Biggest order (₹)" />
        {form.services.includes('addmoney') && <Ticked name="methods" label="Add Money gateways" hint="none ticked = all" of={options.methods} />}
        {form.services.some((id) => id !== 'addmoney') && <Operators operators={options.operators} />}
      </Section>
      <Section at={4} title="Who can use it" hint="Account type, new or old customers, KYC, lists">
        <Ticked name="usertypes" label="Account types" hint="none ticked = every type" of={options.usertypes.map((id) => ({ id, name: inWords(id) }))} />
        <Count name="new_days" label="Only accounts made in the last … days" placeholder="any age" />
        <Count name="min_orders" label="Only customers with at least … completed orders" placeholder="any" />
        <Flag name="first_only" label="First order only" hint="The customer's first order of that service" />
        <Flag name="kyc_only" label="KYC completed only" />
        <Entry name="users" label="Only these usernames (comma separated, empty = everybody)" />
        <Entry name="exclude_users" label="Never for these usernames" />
      </Section>
      <Section at={5} title="Limits" hint="Per customer, per day, in total, bonus budget">
        <p className="col-span-full text-dense text-soft">Empty or 0 = no limit.</p>
        <Count name="per_user" label="Times per customer (all time)" />
        <Count name="per_user_day" label="Times per customer per day" />
        <Count name="per_user_month" label="Times per customer per month" />
        <Count name="min_gap_hours" label="Hours between two uses by one customer" />
        <Count name="total_limit" label="Total uses (all customers)" />
        <Amount name="budget" label="Total bonus budget (₹)" />
        <Amount name="daily_budget" label="Bonus budget per day (₹)" />
      </Section>
      <Section at={6} title="When" hint="Start, end, days of the week, hours of the day">
        <Entry name="starts_at" label="Starts" type="datetime-local" />
        <Entry name="ends_at" label="Ends" type="datetime-local" />
        <Quick label="Ends:" of={[['Today', until(daysAgo(0))], ['+7 days', until(daysAgo(-7))], ['+30 days', until(daysAgo(-30))], ['End of month', until(monthEnd(0))], ['No end', { ends_at: '' }]]} />
        <Ticked name="days" label="Days" hint="none ticked = every day" of={RULE_DAYS} />
        <Quick of={[['Weekend', { days: ['6', '0'] }], ['Weekdays', { days: [...'12345'] }], ['Every day', { days: [] }]]} />
        <Count name="hour_from" label="Hour from (0-23)" maxLength={2} placeholder="all day" />
        <Count name="hour_to" label="Hour to (1-24)" maxLength={2} />
      </Section>
      <Section at={7} title="More" hint="Label, order in the list, hold time, private note">
        <Entry name="tag" label="Small label (e.g. NEW, HOT)" maxLength={30} />
        <Entry name="sort" label="Order in the offers list (higher = first)" keep={(typed) => typed.replace(/[^\d-]/g, '')} />
        <Count name="claim_minutes" label="Minutes the code is held after the customer applies it" />
        <Entry name="note" label="Private note (only admins see it)" maxLength={300} placeholder="Why this code was made, who asked for it…" />
      </Section>
    </div>
  );
}
