/*
 * Holds the label, title, icon and colour of each plan tab under one key.
 */
import { Banknote, Gift, IdCard, ReceiptText, Smartphone, Tv } from 'lucide-react';

/**
 * UPIATM is read by name in the UPI ATM list, so renaming that key breaks it.
 */
export const PLAN_TABS = {
  MOBILE: { label: 'Mobile', title: 'Mobile recharge', icon: Smartphone, color: '#f59e0b' },
  DTH: { label: 'DTH', title: 'DTH recharge', icon: Tv, color: '#3b82f6' },
  UPIATM: { label: 'UPI ATM', title: 'UPI ATM commission', icon: Banknote, color: '#16a34a' },
  BILL: { label: 'Bills', title: 'Bill payments', icon: ReceiptText, color: '#6366f1' },
  GIFT: { label: 'Gift cards', title: 'Gift cards', icon: Gift, color: '#db2777' },
  PRICES: { label: 'PAN & more', title: 'PAN & other services', icon: IdCard, color: '#2563eb' },
};

/**
 * Derived from the keys, so a new tab widens this type by itself.
 */
export type PlanTab = keyof typeof PLAN_TABS;
