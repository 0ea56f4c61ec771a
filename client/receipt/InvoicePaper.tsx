/*
 * Lays out one invoice as plain markup from its props, holding no state and fetching nothing. The
 * header sets the site against the invoice number and date, `children` fills the billing block,
 * and the table prints `rows` in the order given. The total is not worked out here: it is the row
 * whose label equals `total`.
 */
import type { ReactNode } from 'react';
import { cx } from '../kit/cx.ts';
import { dateText } from '../kit/format.ts';
import './invoice.css';

interface Props {
  /**
   * An empty `logo` leaves the picture out, while the name is printed either way.
   */
  site: { name: string; logo: string };
  /** Under the site's name. */
  contact: string;
  number: string;
  /**
   * Handed in unformatted, since `dateText` turns it into words here; `number` is printed as it
   * comes.
   */
  time: string;
  /** Who is billed. */
  children: ReactNode;
  /**
   * Pairs of label and value. The label is also the React key, so no two rows may share one, and
   * its spelling must match `total` exactly for the bold row to appear.
   */
  rows: string[][];
  /** The label of the row that matters. */
  total: string;
}

/** White paper in both themes, which goes to the printer alone. */
export const InvoicePaper = ({ site, contact, number, time, children, rows, total }: Props) => (
  <article
    data-theme="light"
    className="invoice selectable rounded-small bg-white p-5 shadow-card wide:p-10 print:p-10"
  >
    <header className="flex flex-wrap justify-between gap-x-8 gap-y-4 border-line border-b pb-5">
      <div className="min-w-0">
        {site.logo && <img src={site.logo} alt="" className="mb-2 max-h-15 max-w-full" />}
        <h2 className="font-bold text-2xl">{site.name}</h2>
        <p className="text-dense text-soft">{contact}</p>
      </div>
      <div className="text-dense text-soft wide:text-right print:text-right">
        <p className="font-bold text-2xl text-ink tracking-wider">INVOICE</p>
        <p>{number}</p>
        <p>{dateText(time)}</p>
      </div>
    </header>
    <section className="py-5">
      <h3 className="font-bold">Billed to:</h3>
      {children}
    </section>
    <table className="w-full">
      <tbody>
        {rows.map(([label, value]) => (
          <tr
            key={label}
            className={cx(
              'border-t align-baseline',
              label === total ? 'border-ink font-bold text-xl' : 'border-line',
            )}
          >
            <th scope="row" className="whitespace-nowrap py-2.5 pr-4 text-left [font-weight:inherit]">
              {label}
            </th>
            <td className="wrap-anywhere py-2.5 text-right">{value}</td>
          </tr>
        ))}
      </tbody>
    </table>
    <p className="mt-6 text-faint text-sm">This is a computer generated invoice and needs no signature.</p>
  </article>
);
