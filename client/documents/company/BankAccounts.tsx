/*
 * Lists the company's bank accounts, with a copy button for each account number and IFSC.
 */
import type { AppInfo } from '../../frame/brand.ts';
import { Card } from '../../kit/Card.tsx';
import { CopyButton } from '../../kit/CopyButton.tsx';

/**
 * The copied text is the very value on show; copy is only the label of the button.
 */
function Line({ label, value, copy }: { label: string; value: string; copy: string }) {
  return (
    <p className="-mr-3 flex items-center gap-1">
      <span className="w-14 shrink-0 text-dense text-soft">{label}</span>
      <b className="selectable min-w-0 flex-1 font-semibold tabular-nums">{value}</b>
      <CopyButton text={value} label={copy} />
    </p>
  );
}

/**
 * An empty list would still draw the titled card, so the company page leaves the component out
 * when there are no accounts.
 */
export function BankAccounts({ accounts }: Pick<AppInfo, 'accounts'>) {
  // The rows are keyed by position, so two accounts with equal details do not clash.
  return (
    <Card title="Bank accounts">
      <ul className="-mb-2 divide-y divide-line">
        {accounts.map(({ bank_name, ac_name, ac_no, bank_ifsc }, at) => (
          <li key={at} className="pt-3 pb-1 first:pt-0">
            <p className="font-semibold">{bank_name}</p>
            <p className="selectable text-dense text-soft">{ac_name}</p>
            <Line label="A/c no." value={ac_no} copy="Copy account number" />
            <Line label="IFSC" value={bank_ifsc} copy="Copy IFSC" />
          </li>
        ))}
      </ul>
    </Card>
  );
}
