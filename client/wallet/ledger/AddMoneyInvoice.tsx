/*
 * Draws the invoice of one wallet top-up in a sheet, with buttons to close or print it. It loads
 * nothing itself: LedgerEntries fetches the invoice, mounts this component with it and unmounts it
 * through onClose.
 */
import { Printer } from 'lucide-react';
import type { AddMoneyInvoice as Invoice } from '../../../contract/wallet-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { dotted } from '../../kit/dotted.ts';
import { formatMoney } from '../../kit/format.ts';
import { Sheet } from '../../kit/Sheet.tsx';
import { InvoicePaper } from '../../receipt/InvoicePaper.tsx';

export function AddMoneyInvoice({ invoice, onClose }: { invoice: Invoice; onClose: () => void }) {
  const { site, user } = invoice;
  // The status is written in, not read from the invoice. That holds because LedgerEntries offers
  // the invoice only where hasInvoice finds a successful credit. Rows with an empty value, such as
  // a top-up without an order number, are filtered out before the paper is drawn.
  const rows = [
    ['Service', 'Wallet top-up (add money)'],
    ['Paid through', invoice.gateway],
    ['Reference', invoice.reference],
    ['Order no', invoice.orderid],
    ['Opening balance', formatMoney(invoice.opening)],
    ['Amount added', formatMoney(invoice.amount)],
    ['Closing balance', formatMoney(invoice.closing)],
    ['Status', 'Success'],
  ];
  return (
    <Sheet
      broad
      title="Invoice"
      onClose={onClose}
      footer={
        <div className="flex justify-end gap-2">
          <Button kind="plain" onClick={onClose}>
            Close
          </Button>
          <Button icon={Printer} onClick={() => window.print()}>
            Print / save as PDF
          </Button>
        </div>
      }
    >
      <InvoicePaper
        site={site}
        contact={dotted(site.email, site.mobile)}
        number={invoice.invoice_no}
        time={invoice.date_time}
        rows={rows.filter(([, value]) => value)}
        total="Amount added"
      >
        <p>{user.shop ? `${user.name} (${user.shop})` : user.name}</p>
        <p className="text-soft">{dotted(user.id, user.mobile)}</p>
        <p className="text-soft">{user.address}</p>
      </InvoicePaper>
    </Sheet>
  );
}
