/*
 * Gives stores and shop categories their looks: a hue worked out from a store's name, and an icon
 * with a colour for a category.
 */
import {
  BookOpen,
  Car,
  Gift,
  HeartPulse,
  type LucideIcon,
  Plane,
  Shirt,
  ShoppingBasket,
  Smartphone,
  Sofa,
  Sparkles,
  Store,
  Tag,
  ToyBrick,
  Utensils,
} from 'lucide-react';
import { type CategoryKind, category_kind } from '../../contract/shop.ts';

/**
 * The sum of a name's character codes, modulo the length of this list, picks the hue: "Ab" is 65 +
 * 98 = 163, remainder 3, so 28. Adding, removing or moving an entry recolours stores.
 */
const HUES = [262, 200, 340, 28, 160, 48, 300, 120, 15, 220];

/** A store has one colour everywhere. */
export const shopNameHue = (name: string): number =>
  HUES[[...name].reduce((sum, letter) => sum + letter.charCodeAt(0), 0) % HUES.length]!;

/**
 * Typed by CategoryKind, so a new kind without a look fails the type check.
 */
const LOOKS: Record<CategoryKind, [LucideIcon, string]> = {
  fashion: [Shirt, '#db2777'],
  beauty: [Sparkles, '#c026d3'],
  food: [Utensils, '#ea580c'],
  electronics: [Smartphone, '#2563eb'],
  travel: [Plane, '#0891b2'],
  home: [Sofa, '#b45309'],
  grocery: [ShoppingBasket, '#16a34a'],
  health: [HeartPulse, '#dc2626'],
  books: [BookOpen, '#7c3aed'],
  gifts: [Gift, '#e11d48'],
  kids: [ToyBrick, '#d97706'],
  vehicles: [Car, '#475569'],
  general: [Store, '#0d9488'],
  other: [Tag, '#0d9488'],
};

export function shopCategoryLook(category: string) {
  const [icon, color] = LOOKS[category_kind(category)];
  return { icon, color };
}
