/*
 * Sorts the stored columns of a site into groups of fields: texts, then bonus, shares and fees,
 * then the starting prices for each level. The groups are made by filtering the keys of
 * edits.stored, so a column appears only if it is stored, and in the stored order. All fields
 * write into the same edits object, and saving is left to whoever owns it.
 */
import { SITE_TEXTS, STARTING_PRICE_COLUMNS, type Texts } from '../../../contract/sites.ts';
import { Card } from '../../kit/Card.tsx';
import { FieldGroup } from './FieldGroup.tsx';
import { SiteField } from './SiteField.tsx';
import type { Edits } from './useEdits.ts';

/**
 * The keys double as column prefixes and as the order of the price groups. The underscore added in
 * the filter keeps them apart: "sd_p_uti" starts with "sd_" and not with "d_".
 */
const LEVELS = { r: 'retailer', d: 'distributor', sd: 'super distributor' };

const HINTS: Texts = {
  refer_rate: 'Keep it below every activation fee, or made-up friends would earn money.',
};

const isText = (column: string) => column in SITE_TEXTS;
/**
 * What is neither a text nor a price falls into the middle group, so a new amount column shows up
 * there without a change here.
 */
const isPrice = (column: string) => STARTING_PRICE_COLUMNS.includes(column);

export function WebsiteCard({ edits }: { edits: Edits }) {
  const fields = (wanted: (column: string) => boolean) =>
    Object.keys(edits.stored)
      .filter(wanted)
      .map((column) => <SiteField key={column} column={column} edits={edits} hint={HINTS[column]} />);
  return (
    <Card title="Website details" aria-label="Website details">
      <div className="grid grid-cols-1 gap-5">
        <div className="grid grid-cols-1 gap-3 wide:grid-cols-2">{fields(isText)}</div>
        <FieldGroup title="Bonus, shares and payout fee (₹)" className="wide:grid-cols-2">
          {fields((column) => !isText(column) && !isPrice(column))}
        </FieldGroup>
        {Object.entries(LEVELS).map(([level, who]) => (
          <FieldGroup
            key={level}
            title={`Starting prices of a new ${who} (₹)`}
            note={
              level === 'r' &&
              'Of the starting prices only that of an NSDL PAN counts in sales: a member’s plan sets the others.'
            }
            className="grid-cols-[repeat(auto-fit,minmax(8rem,1fr))]!"
          >
            {fields((column) => isPrice(column) && column.startsWith(`${level}_`))}
          </FieldGroup>
        ))}
      </div>
    </Card>
  );
}
