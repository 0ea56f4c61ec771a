/*
 * Draws the fixed prices of a plan as cards, either in one flat list or grouped by the body that
 * issues the PAN. Each row's key picks its icon, colour and logo, and also the group it falls
 * into. PriceGroups sorts the rows and hands each group to PriceCards, which draws one PriceCard a
 * row.
 */
import {
  IdCard,
  Landmark,
  LayoutGrid,
  type LucideIcon,
  Search,
  ShieldCheck,
  Tag,
  Ticket,
  UserCheck,
} from 'lucide-react';
import type { PlanPriceRow } from '../../../contract/team.ts';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { formatMoney } from '../../kit/format.ts';
import { ImageWithFallback } from '../../logos/Logo.tsx';
import { operatorLogoUrl } from '../../logos/names.ts';
import { Group, Line, Lines, Mark } from './Lines.tsx';

/**
 * The third entry is a name for operatorLogoUrl, not a path. Without it, as for bankacc, the icon
 * stands alone.
 */
const PRICE_LOOKS: Record<string, [icon: LucideIcon, color: string, logo?: string]> = {
  tokens: [Ticket, '#ea580c', 'uti coupon'],
  findpan: [Search, '#8b5cf6', 'p pan card'],
  nsdl: [IdCard, '#2563eb', 'protean'],
  utipan: [IdCard, '#0d9488', 'p pan card'],
  utipan_e: [IdCard, '#7c3aed', 'p pan card'],
  psa: [UserCheck, '#4f46e5', 'uti coupon'],
  utiagent_p: [IdCard, '#0d9488', 'p pan card'],
  utiagent_e: [IdCard, '#0891b2', 'p pan card'],
  panapi_new: [IdCard, '#6d28d9', 'protean'],
  panapi_csf: [IdCard, '#6d28d9', 'protean'],
  bankacc: [Landmark, '#0f766e'],
  insurance_rto: [ShieldCheck, '#e11d48', 'insurance'],
};

const picture = (src: string) => <ImageWithFallback src={src} className="h-8 w-auto shrink-0" />;

/**
 * The order of the keys is the order of the cards, whatever order the rows arrive in.
 */
const PRICE_GROUPS = [
  {
    title: 'Protean',
    note: 'NSDL e-KYC PAN and NSDL Offline',
    mark: picture('/brand/protean-logo.png'),
    keys: ['nsdl', 'panapi_new', 'panapi_csf'],
  },
  {
    title: 'UTI',
    note: 'UTI tokens, UTI E-Wallet PAN and PAN 2.0',
    mark: picture('/brand/utiitsl-logo.png'),
    keys: ['tokens', 'utiagent_p', 'utiagent_e', 'utipan', 'utipan_e', 'psa'],
  },
];

/**
 * The unit moves to make room: with neither note nor text it takes the note's place, otherwise it
 * stands under the figure. Without that check a row with only a price would show its unit twice. A
 * text replaces the price altogether.
 */
function PriceCard({ row: { key, label, price, unit, note, text } }: { row: PlanPriceRow }) {
  // An unknown key still gets a card, with a tag as its icon.
  const [icon, color, logo] = PRICE_LOOKS[key] ?? [Tag, '#0d9488'];
  return (
    <li>
      <Line
        mark={<Mark icon={icon} color={color} src={logo && operatorLogoUrl(logo)} />}
        title={label}
        note={note || unit}
        figure={text || formatMoney(price)}
        unit={note || text ? unit : undefined}
      />
    </li>
  );
}

export const PriceCards = ({ rows }: { rows: PlanPriceRow[] }) => (
  <Lines>
    {rows.map((row) => (
      <PriceCard key={row.key} row={row} />
    ))}
  </Lines>
);

export function PriceGroups({ rows }: { rows: PlanPriceRow[] }) {
  if (rows.length === 0) return <EmptyState title="No prices to show." />;
  // Gathers the keys that no fixed group claims, so a new kind of price shows up here without a
  // change: findpan and bankacc land in it today.
  const others = {
    title: 'Other services',
    mark: <Mark icon={LayoutGrid} color="#6366f1" />,
    keys: rows.map(({ key }) => key).filter((key) => !PRICE_GROUPS.some(({ keys }) => keys.includes(key))),
  };
  return [...PRICE_GROUPS, others].map(({ keys, ...group }) => {
    // Walks the group's keys, so rows psa, tokens come out as tokens, psa. Keys without a row add
    // nothing, and a group left empty is not drawn.
    const own = keys.flatMap((key) => rows.filter((row) => row.key === key));
    return (
      own.length > 0 && (
        <Group key={group.title} {...group} count={own.length}>
          <PriceCards rows={own} />
        </Group>
      )
    );
  });
}
