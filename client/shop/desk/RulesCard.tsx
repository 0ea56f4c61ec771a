/*
 * Edits the shop's rules and hands the whole set to onSave at once. What is typed lives as text in
 * useFields, and the switches and roles live in a copy of the rules; both start from the rules
 * prop and are joined again on saving. The same starting values are used to tell whether something
 * is unsaved. Sending the fields is left to the parent.
 */
import { useState } from 'react';
import type { ShopRules } from '../../../contract/shop-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useUnsaved } from '../../kit/useUnsaved.ts';
import { SellerTicks } from '../../office/SellerTicks.tsx';
import { UP_LINE } from './desk.ts';
import { useFields } from './useFields.ts';

/**
 * The name, which must be a yes-or-no field of ShopRules, then the label and a hint. The const
 * assertion keeps the names exact, so ticks[name] can be type checked.
 */
const SWITCHES = [
  ['on', 'Master switch: Shop or Sell & Earn ON for customers', ''],
  ['auto_pay', 'Pay cashback automatically', '(off = you press Pay on each sale in Sales)'],
  [
    'share_on',
    'Customers can Sell (share store links)',
    '(off = Sell buttons hide and shared links stop working)',
  ],
] as const;

/**
 * A name added here gets its starting text, its input, its number check and its place among the
 * saved fields, all from this one list.
 */
const NUMBERS = [
  ['hold_days', 'Hold cashback after the store confirms (days, 0 = pay at once)'],
  ['pct', 'Default customer share of our commission (%)'],
  ['min_credit', 'Smallest cashback paid (₹)'],
  ['max_credit', 'Largest cashback on one sale (₹, 0 = no limit)'],
  ['day_clicks', 'Shop visits per customer per day'],
] as const;

/**
 * Flattens the rules into one map of texts, with the up-line shares under names such as up_ plus
 * the usertype. A type without a share becomes an empty text rather than "undefined".
 */
const textsOf = (rules: ShopRules): Record<string, string> => ({
  note: rules.note,
  ...Object.fromEntries(NUMBERS.map(([name]) => [name, String(rules[name])])),
  ...Object.fromEntries(UP_LINE.map(({ usertype }) => [`up_${usertype}`, String(rules.up[usertype] ?? '')])),
});

/** Begins with the saved rules: for others, give it another key. */
export function RulesCard({ rules, onSave }: { rules: ShopRules; onSave: (fields: object) => void }) {
  const [texts, field] = useFields(textsOf(rules));
  // Holds all the rules, but only the three switches and the roles are changed or sent from it;
  // the numbers and the note go out from texts.
  const [ticks, setTicks] = useState(rules);
  // Compares contents and not objects, so a switch turned on and off again no longer counts as a
  // change.
  useUnsaved(JSON.stringify([texts, ticks]) !== JSON.stringify([textsOf(rules), rules]));

  // The test is written as "not at least 0" because NaN fails every comparison: "abc" and "-1" are
  // both wrong this way, while "x < 0" would let "abc" pass. An empty text counts as 0 and is
  // allowed.
  const isWrong = (name: string) => name !== 'note' && !(Number(texts[name]) >= 0);
  const number = (name: string, label: string, placeholder?: string) => (
    <TextField
      key={name}
      label={label}
      placeholder={placeholder}
      inputMode="decimal"
      error={isWrong(name) ? 'Type a number.' : undefined}
      {...field(name)}
    />
  );
  const pct = Number(texts.pct) || 0;
  const team = UP_LINE.reduce((all, { usertype }) => all + (Number(texts[`up_${usertype}`]) || 0), 0);
  // Rounds to two decimals, so that 0.1 + 0.2 shows as 0.3 and a tiny floating point remainder
  // cannot push a sum of exactly 100 into the warning colour.
  const figure = (percent: number) => Number(percent.toFixed(2));
  // Switches are sent as '1' or '0', the same form that the other shop changes use for active.
  const switches = Object.fromEntries(SWITCHES.map(([name]) => [name, ticks[name] ? '1' : '0']));

  return (
    <Card title="1. Rules" aria-label="Rules">
      <div className="grid grid-cols-1 gap-4">
        <div className="grid gap-1">
          {SWITCHES.map(([name, label, hint]) => (
            <Checkbox
              key={name}
              label={
                <>
                  {label} <span className="text-faint text-sm">{hint}</span>
                </>
              }
              checked={ticks[name]}
              onChange={(on) => setTicks({ ...ticks, [name]: on })}
            />
          ))}
        </div>
        <div className="grid items-end gap-3 wide:grid-cols-3">
          {NUMBERS.map(([name, label]) => number(name, label))}
        </div>
        <div>
          <h3 className="font-semibold">Team commission (up-line share)</h3>
          <p className="text-dense text-soft">
            When a customer's sale is paid, every up-line of the types below also gets this % of the SAME
            commission, paid from our part (the customer is never reduced). Leave empty or 0 for none.
            Customer share ({pct}%) + these ({figure(team)}%) ={' '}
            <b className={figure(pct + team) > 100 ? 'text-bad' : 'text-ok'}>{figure(pct + team)}%</b>, must
            stay at or under 100%. We keep the rest.
          </p>
        </div>
        <div className="grid grid-cols-2 items-end gap-3 wide:grid-cols-4">
          {UP_LINE.map(({ usertype, label }) => number(`up_${usertype}`, `${label} (%)`, '0'))}
        </div>
        <fieldset>
          <legend className="font-semibold">Who may use it</legend>
          <div className="flex flex-wrap gap-x-6">
            <SellerTicks types={ticks.roles} onChange={(roles) => setTicks({ ...ticks, roles })} />
          </div>
        </fieldset>
        <TextField label="Message shown above the shops (optional)" maxLength={200} {...field('note')} />
        <Button
          className="wide:justify-self-start"
          disabled={Object.keys(texts).some(isWrong)}
          onClick={() => onSave({ ...texts, ...switches, roles: ticks.roles })}
        >
          Save rules
        </Button>
      </div>
    </Card>
  );
}
