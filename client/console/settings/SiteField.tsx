/*
 * Draws the right field for one column of a site's row. A column listed in SITE_TEXTS becomes a
 * text field with its maximum length, and any other becomes an amount. The value and its change
 * handler come from the shared edits object. Amounts are compared with a lowest price, and the
 * user is warned when they fall below it.
 */
import { LOWEST_PRICES, SITE_TEXTS, type Texts } from '../../../contract/sites.ts';
import { NumberField } from '../../kit/NumberField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import type { Edits } from './useEdits.ts';

const WORDS: Record<string, string> = {
  webname: 'Site name',
  webtag: 'Title',
  webemail: 'Contact e-mail',
  webmob1: 'Phone 1',
  webmob2: 'Phone 2',
  timings: 'Office hours',
  address1: 'Address line 1',
  address2: 'Address line 2',
  address3: 'Address line 3',
  refer_rate: 'Referral bonus',
  nsdl_ad: 'Parent’s share of the NSDL fee',
  nsdl_md: 'Next parent’s share',
  payout_charge: 'Payout fee',
  pcoupon: 'P-coupon',
  ecoupon: 'E-coupon',
  p_nsdl: 'NSDL PAN',
  p_uti: 'UTI PAN',
  find_pan: 'Find PAN',
};

const HINTS: Texts = { copyright: 'Read by an older portal. Nothing here shows it.' };

/**
 * Takes one level prefix off the front: "sd_p_uti" and "r_p_uti" both become "p_uti", so the
 * levels share one entry in a table. "refer_rate" stays whole, as its "r" is not followed by an
 * underscore.
 */
const withoutLevel = (column: string) => column.replace(/^(r|d|sd)_/, '');

/** A column's name, with what it means where the name does not say so. */
function Named({ column }: { column: string }) {
  const words = WORDS[withoutLevel(column)];
  if (!words) return <span className="block first-letter:uppercase">{column}</span>;
  return (
    <>
      {words} <span className="font-normal text-faint text-xs">{column}</span>
    </>
  );
}

type Props = { column: string; edits: Edits; label?: string; hint?: string };

/** One column of a site's row: a text, or else an amount. */
export function SiteField({ column, edits, label, hint = HINTS[column] }: Props) {
  const field = { label: label ?? <Named column={column} />, hint, ...edits.field(column) };
  const longest = (SITE_TEXTS as Record<string, number>)[column];
  if (longest) return <TextField autoComplete="off" maxLength={longest} {...field} />;
  // A column without a lowest price gets 0, so only a negative amount would be marked there.
  const lowest = (LOWEST_PRICES as Record<string, number>)[withoutLevel(column)] ?? 0;
  // An empty field counts as 0 and is therefore below any positive lowest price. Text that is no
  // number gives NaN, which compares as false and shows no message.
  const closes = Number(field.value) < lowest;
  return (
    <NumberField {...field} error={closes ? `Below ₹${lowest} nobody can register as this type.` : ''} />
  );
}
