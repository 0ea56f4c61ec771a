/*
 * Explains team commission with a text column and an SVG of a small team tree. The nodes are fixed
 * points in the drawing's own units, the curves between them are worked out once when the module
 * loads, and Chain draws the lines, the moving coins and then the nodes from both.
 */
import { Crown, type LucideIcon, Network, Store } from 'lucide-react';
import { Link } from 'react-router';
import { buttonLook } from '../../kit/Button.tsx';
import { Ticks } from '../Cards.tsx';
import { Heading } from '../Heading.tsx';
import { TEAM_POINTS } from '../page-content.ts';

export const Team = () => (
  <section className="lp-section grid items-center gap-8 side:grid-cols-2 side:gap-14">
    <div className="grid content-start gap-6">
      <Heading eyebrow="Team earning" title="Earn on your own sales" end="and your team's">
        When a shop of your team sells, a share of the commission goes up the chain to everybody who leads it.
      </Heading>
      <Ticks points={TEAM_POINTS} />
      <Link to="/register" className={`${buttonLook({ size: 'large' })} wide:justify-self-start`}>
        Join and build your team
      </Link>
    </div>
    <Chain />
  </section>
);

/**
 * x and y are the centre of the circle. Within this module the name hides the DOM's Node type.
 */
type Node = { x: number; y: number; label: string; icon: LucideIcon; color: string };

const TOP: Node = { x: 180, y: 36, label: 'Super Distributor', icon: Crown, color: '#a64b06' };
/**
 * Each distributor stands midway above its two shops: (47 + 137) / 2 = 92 and (223 + 313) / 2 =
 * 268.
 */
const MIDDLE: Node[] = [92, 268].map((x) => ({
  x,
  y: 148,
  label: 'Distributor',
  icon: Network,
  color: '#4338ca',
}));
/**
 * The order from left to right matters: LINKS joins the first two shops to the left distributor
 * and the others to the right one.
 */
const SHOPS: Node[] = [47, 137, 223, 313].map((x) => ({
  x,
  y: 260,
  label: 'Retailer',
  icon: Store,
  color: '#0f766e',
}));

/** From the shop up to who leads it. */
const LINKS = [
  ...SHOPS.map((shop, at) => [shop, MIDDLE[at < 2 ? 0 : 1]!] as const),
  ...MIDDLE.map((node) => [node, TOP] as const),
].map(([from, to]) => {
  // Starts just above the lower circle, whose radius is 21, and ends below the upper node's label,
  // which sits at 36. From a shop to a distributor that is 260 - 22 = 238 up to 148 + 43 = 191.
  const [start, end] = [from.y - 22, to.y + 43];
  const bend = (start + end) / 2;
  // Both control points lie at half height, straight above the start and below the end, so the
  // curve leaves and arrives upright. The first shop gives M47 238C47 214.5 92 214.5 92 191. The
  // path runs upwards, and so does a coin that follows it as its offsetPath.
  return `M${from.x} ${start}C${from.x} ${bend} ${to.x} ${bend} ${to.x} ${end}`;
});

/**
 * The same path string draws the line and guides its coin, and the six coins are staggered by 0.55
 * s, from 0 to 2.75 s. SVG paints in document order, so the nodes come last and cover what passes
 * beneath them. x + y * 1000 gives each node its own key, such as 36180 for the top.
 */
const Chain = () => (
  <svg
    viewBox="0 0 360 312"
    role="img"
    aria-label="Commission flows up the team"
    className="lp-rv w-full rounded-sheet bg-card shadow-card"
  >
    {LINKS.map((path) => (
      <path key={path} d={path} fill="none" strokeWidth="1.5" strokeDasharray="4 5" className="stroke-edge" />
    ))}
    {LINKS.map((path, at) => (
      <circle
        key={path}
        r="4.5"
        className="lp-coin fill-ok"
        style={{ offsetPath: `path("${path}")`, animationDelay: `${at * 0.55}s` }}
      />
    ))}
    {[TOP, ...MIDDLE, ...SHOPS].map(({ x, y, label, icon: Icon, color }) => (
      <g key={x + y * 1000} transform={`translate(${x} ${y})`} style={{ '--accent': color } as object}>
        <circle r="21" className="fill-card" />
        <circle r="21" className="fill-accent-tint" />
        <Icon x="-10" y="-10" width="20" height="20" className="text-accent" />
        <text y="36" textAnchor="middle" className="fill-ink font-medium" fontSize="11.5">
          {label}
        </text>
      </g>
    ))}
  </svg>
);
