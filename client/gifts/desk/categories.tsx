/*
 * Gives a category code its icon, colour and readable name. `look` takes the first row of `LOOKS`
 * whose pattern fits the code, and `Category` draws the result.
 */
import {
  Clapperboard,
  Gamepad2,
  Gift,
  HeartPulse,
  type LucideIcon,
  Plane,
  Shirt,
  ShoppingBag,
  ShoppingCart,
  Smartphone,
  Sparkles,
  Tag,
  Utensils,
} from 'lucide-react';
import { IconTile } from '../../kit/Icon.tsx';
import { nice } from '../words.ts';

/**
 * Order matters, because patterns match anywhere in a code and the first hit wins: "supermarket"
 * stops at the groceries row, before "market" in the shopping row is tried. Keep the patterns
 * without the `g` flag, which would make `test` remember its place between calls.
 */
const LOOKS: ReadonlyArray<readonly [RegExp, LucideIcon, string]> = [
  [/food|dining|restaurant|cafe|eat|pizza|bever/i, Utensils, '#ea580c'],
  [/grocer|supermarket|mart/i, ShoppingCart, '#16a34a'],
  [/fashion|cloth|apparel|lifestyle|footwear/i, Shirt, '#db2777'],
  [/shop|retail|ecommerce|e-comm|market/i, ShoppingBag, '#2563eb'],
  [/travel|flight|hotel|holiday|cab|ride/i, Plane, '#0891b2'],
  [/entertain|movie|ott|stream|music|video/i, Clapperboard, '#7c3aed'],
  [/game|gaming/i, Gamepad2, '#4f46e5'],
  [/electronic|mobile|gadget|tech|appliance/i, Smartphone, '#0d9488'],
  [/health|pharma|medic|fitness|wellness/i, HeartPulse, '#dc2626'],
  [/beauty|salon|spa|personal|jewel/i, Sparkles, '#c026d3'],
  [/gift|voucher|occasion|festival/i, Gift, '#e11d48'],
];

/**
 * When nothing matches, the empty array lets the defaults apply: the tag icon in grey.
 */
function look(code: string) {
  const [, icon = Tag, color = '#64748b'] = LOOKS.find(([words]) => words.test(code)) ?? [];
  return { icon, color };
}

/** A category's sign and name. */
export const Category = ({ code }: { code: string }) => (
  <span className="inline-flex items-center gap-1.5">
    <IconTile {...look(code)} size={26} />
    {nice(code)}
  </span>
);
