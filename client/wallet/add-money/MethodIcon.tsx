/*
 * Gives each payment method a coloured icon, looked up by its id.
 */
import {
  CreditCard,
  Landmark,
  type LucideIcon,
  QrCode,
  ScanLine,
  Smartphone,
  Wallet,
  Zap,
} from 'lucide-react';
import { IconTile } from '../../kit/Icon.tsx';

const LOOKS: Record<string, [icon: LucideIcon, color: string]> = {
  razorpay: [CreditCard, '#2563eb'],
  upigateway: [QrCode, '#0f766e'],
  payu: [Landmark, '#4d7c0f'],
  smartupi: [Zap, '#c2410c'],
  phonepe: [Wallet, '#6d28d9'],
  tez: [Smartphone, '#0369a1'],
  upiqr: [ScanLine, '#be185d'],
};

export function MethodIcon({ id }: { id: string }) {
  // An id without an entry gets the wallet icon, and color is then undefined because the fallback
  // holds only one element.
  const [icon, color] = LOOKS[id] ?? [Wallet];
  return <IconTile icon={icon} color={color} size={36} />;
}
