import { CircleHelp, IdCard, ReceiptText, ShieldCheck, Smartphone, Wallet } from 'lucide-react';

/** The id is what the office reads as the query's type. */
export const supportQueryTypes = [
  {
    id: 'Recharge',
    label: 'Recharge',
    icon: Smartphone,
    color: '#0f766e',
    hint: 'Mobile or DTH recharge is pending, failed or not received.',
  },
  {
    id: 'Wallet',
    label: 'Wallet',
    icon: Wallet,
    color: '#1d4ed8',
    hint: 'Money added but balance not updated, or a wrong deduction.',
  },
  {
    id: 'Bill Payment',
    label: 'Bill payment',
    icon: ReceiptText,
    color: '#a64b06',
    hint: 'Electricity, FASTag, gas or loan bill problem.',
  },
  {
    id: 'PAN',
    label: 'PAN card',
    icon: IdCard,
    color: '#4338ca',
    hint: 'PAN application status, correction or token problem.',
  },
  {
    id: 'KYC',
    label: 'KYC',
    icon: ShieldCheck,
    color: '#157347',
    hint: 'Aadhaar OTP, documents or KYC approval.',
  },
  {
    id: 'Other',
    label: 'Other',
    icon: CircleHelp,
    color: '#be185d',
    hint: 'Anything else you need help with.',
  },
];
