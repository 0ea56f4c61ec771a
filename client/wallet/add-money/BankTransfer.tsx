/*
 * Offers the company's bank accounts as another way to add money, in a section that is closed at
 * first. The accounts come with the app info, and each number that has to be typed elsewhere gets
 * a copy button.
 */
import { ChevronDown, Landmark } from 'lucide-react';
import { useAppInfo } from '../../frame/brand.ts';
import { CLASS } from '../../frame/classes.ts';
import { CopyButton } from '../../kit/CopyButton.tsx';
import { Facts } from '../../kit/Facts.tsx';
import { IconTile } from '../../kit/Icon.tsx';

/**
 * The string shown is exactly the string copied, and it does not wrap, so a long account number
 * stays in one piece.
 */
const toCopy = (text: string) => (
  <span
    className={`${CLASS.selectable} -my-2.5 -mr-3 inline-flex items-center whitespace-nowrap tracking-tight`}
  >
    {text}
    <CopyButton text={text} label="Copy" />
  </span>
);

export function BankTransfer() {
  // App info may not be there yet. That counts as no accounts, and the section is left out instead
  // of opening on nothing.
  const accounts = useAppInfo()?.accounts ?? [];
  if (accounts.length === 0) return null;
  // The browser keeps the open state of the details element, so no React state is needed. Accounts
  // are keyed by position, which stays unique even if two share a bank.
  return (
    <details className="group rounded-card bg-card shadow-card">
      <summary className="flex cursor-pointer list-none items-center gap-3 rounded-card p-4">
        <IconTile icon={Landmark} size={36} />
        <span className="min-w-0 flex-1">
          <b className="block font-semibold">Pay by bank transfer</b>
          <span className="text-sm text-soft">NEFT / IMPS / UPI to our bank account</span>
        </span>
        <ChevronDown aria-hidden className="size-5 shrink-0 text-faint transition group-open:rotate-180" />
      </summary>
      <div className="grid grid-cols-1 gap-3 px-4 pb-4 text-sm">
        {accounts.map(({ bank_name, ac_name, ac_no, bank_ifsc }, at) => (
          <div key={at}>
            <h3 className="font-semibold text-base">{bank_name}</h3>
            <Facts
              rows={[
                ['Account name', ac_name],
                ['Account number', toCopy(ac_no)],
                ['IFSC', toCopy(bank_ifsc)],
              ]}
            />
          </div>
        ))}
        <p className="text-soft">
          After a bank transfer your wallet is credited once the payment is confirmed. Keep the UTR number
          handy for support.
        </p>
      </div>
    </details>
  );
}
