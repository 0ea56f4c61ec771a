/*
 * Presents what a brand says about itself: a short table of facts, and cards for the description,
 * the steps to redeem and the terms. Since the shape of these texts is not certain, they pass
 * through two small helpers that turn a missing or odd value into an empty list or an empty
 * string. Sections left without content are then not drawn, so a brand with few texts gets fewer
 * cards and no empty headings.
 */
import { ExternalLink } from 'lucide-react';
import type { GiftBrandDetail } from '../../../contract/gifts.ts';
import { Card } from '../../kit/Card.tsx';
import { Facts } from '../../kit/Facts.tsx';
import { Fold } from '../../kit/Fold.tsx';
import { rateLabel, rateText, redemptionText } from '../words.ts';
import { amountRange } from './AmountCard.tsx';

type Props = { brand: GiftBrandDetail };

/** The brands write these texts themselves, in whatever shape. */
const listOf = <T,>(value: T[] | undefined): T[] => (Array.isArray(value) ? value.filter(Boolean) : []);
/**
 * React throws when it is given a plain object to draw, so anything but a string becomes empty
 * text here.
 */
const textOf = (value: unknown) => (typeof value === 'string' ? value : '');

const BULLETS = 'grid list-disc gap-1 pl-5';

export const BrandFacts = ({ brand }: Props) => (
  <Card className="py-1.5 text-dense">
    <Facts
      rows={[
        ['Amount', amountRange(brand)],
        ['Where it works', redemptionText(brand.redemption) || 'Online'],
        ['Validity', brand.expiry ? `${brand.expiry} months` : 'As shown on the card'],
        ['Your rate', rateLabel(brand) || 'Standard price'],
      ]}
    />
    {brand.store_url && (
      <a
        href={brand.store_url}
        target="_blank"
        rel="noopener noreferrer"
        className="flex min-h-11 items-center gap-2 border-line border-t font-semibold text-brand"
      >
        Check {brand.title} gift card balance
        <ExternalLink aria-hidden className="size-4 shrink-0" />
      </a>
    )}
  </Card>
);

/**
 * Empty when the brand has no rate to speak of, which lets the caller drop the sentence. Any
 * effect other than a charge is worded as a gain for the buyer.
 */
function rateSentence(brand: GiftBrandDetail): string {
  if (!rateLabel(brand)) return '';
  return brand.effect === 'charge'
    ? `A service charge of ${rateText(brand)} applies to this gift card.`
    : `You ${rateLabel(brand).toLowerCase()} on every ${brand.title} gift card. No coupon code needed.`;
}

export function BrandTexts({ brand }: Props) {
  // With neither a rate nor a description the list is empty and the card is left out. The line
  // break that joins the two shows only because the paragraph keeps white space.
  const about = [rateSentence(brand), brand.description].filter(Boolean);
  // A way without a single usable step is dropped before the ways are counted, so the name of a
  // way appears only when at least two remain to be told apart.
  const ways = listOf(brand.howto).filter(({ instructions }) => listOf(instructions).length > 0);
  const sections = listOf(brand.tnc_full.sections);
  // The flat list stands in only when there are no sections. The texts A and B become one section
  // without a title, holding two items, so the same markup draws both forms; its empty heading is
  // hidden by the style.
  const terms: typeof sections =
    sections.length > 0 ? sections : [{ items: brand.tnc.map((text) => ({ text })) }];
  return (
    <>
      {about.length > 0 && (
        <Card title={`About ${brand.title} gift card`}>
          <p className="whitespace-pre-line text-soft">{about.join('\n')}</p>
        </Card>
      )}
      {ways.length > 0 && (
        <Card title={`How to redeem your ${brand.title} gift card`}>
          {ways.map(({ retailModeName, instructions }, at) => (
            <div key={at} className="not-first-of-type:mt-3">
              {ways.length > 1 && <h3 className="font-medium">{textOf(retailModeName)}</h3>}
              <ol className="grid list-decimal gap-1 pl-5 text-soft">
                {listOf(instructions).map((step, number) => (
                  <li key={number}>{textOf(step)}</li>
                ))}
              </ol>
            </div>
          ))}
        </Card>
      )}
      {(sections.length > 0 || brand.tnc.length > 0) && (
        <Card className="py-1">
          <Fold title={<h2 className="font-semibold text-lg">Terms and conditions</h2>}>
            {terms.map(({ title, items }, at) => (
              <div key={at} className="text-dense text-soft">
                <h3 className="font-medium text-ink empty:hidden">{textOf(title)}</h3>
                <ul className={BULLETS}>
                  {listOf(items).map(({ text, subItems }, term) => (
                    <li key={term}>
                      {textOf(text)}
                      <ul className={`${BULLETS} empty:hidden`}>
                        {listOf(subItems).map((detail, number) => (
                          <li key={number}>{textOf(detail.text)}</li>
                        ))}
                      </ul>
                    </li>
                  ))}
                </ul>
              </div>
            ))}
          </Fold>
        </Card>
      )}
    </>
  );
}
