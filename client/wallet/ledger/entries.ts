/*
 * Decides what a ledger entry means to the screens: its wording, its balances, whether it has an
 * invoice or can be checked with the gateway, and its line in the CSV. These are plain functions
 * of the entry, apart from awaitsGateway, which also depends on today's date.
 */
import { csvText } from '../../../contract/csv.ts';
import { movement_title } from '../../../contract/ledger-modes.ts';
import { minus, paise, plus, rupees } from '../../../contract/money.ts';
import { type LedgerEntry, OFFICE_LOAD } from '../../../contract/wallet-desk.ts';
import { daysAgo } from '../../kit/dates.ts';

const STATUS_WORDS: Record<string, string> = { success: 'Success', process: 'Pending', failed: 'Failed' };

/**
 * A status missing from the table is shown as it came.
 */
export const statusWord = (status: string) => STATUS_WORDS[status] ?? status;

export const gatewayName = (name: string) => (name === OFFICE_LOAD ? 'Loaded by office' : name || 'Unknown');

/**
 * Case is ignored, so SUCCESS counts too, although statusWord would not translate it.
 */
const succeeded = ({ status }: LedgerEntry) => status.toLowerCase() === 'success';

/** The wallet before and after an entry that moved its money. */
export function ledgerOpenClose(entry: LedgerEntry): [opening: string, closing: string] | null {
  if (!succeeded(entry) || entry.balance === null) return null;
  const [after, moved] = [paise(entry.balance), paise(entry.amount)];
  // The stored balance is the one after the entry, so the opening is worked backwards. With 2000
  // after a move of 500, a credit opened at 1500 and a debit at 2500.
  return [rupees(entry.type === 'credit' ? minus(after, moved) : plus(after, moved)), rupees(after)];
}

export const hasInvoice = (entry: LedgerEntry) =>
  succeeded(entry) && entry.type === 'credit' && ['ONLINE', 'PORTAL'].includes(entry.mode);

/** A top-up whose payment may still come, or has come without our knowing. */
export const awaitsGateway = ({ mode, type, status, date_time }: LedgerEntry) =>
  mode === 'ONLINE' &&
  type === 'credit' &&
  (status === 'process' || (status === 'failed' && date_time >= daysAgo(1)));

/**
 * The status is written as stored, not in the words of statusWord. Entries that ledgerOpenClose
 * answers with null have no value in either balance column.
 */
export const ledgerCsvText = (entries: readonly LedgerEntry[]) =>
  csvText(
    entries,
    [
      ['Date', (entry) => entry.date_time],
      ['User id', (entry) => entry.user],
      ['Name', (entry) => entry.owner_name],
      ['Mode', movement_title],
      ['Gateway', (entry) => entry.bank],
      ['Type', (entry) => entry.type],
      ['Amount', (entry) => entry.amount],
      ['Opening balance', (entry) => ledgerOpenClose(entry)?.[0]],
      ['Closing balance', (entry) => ledgerOpenClose(entry)?.[1]],
      ['Reference', (entry) => entry.reference],
      ['Order', (entry) => entry.orderid],
      ['Remark', (entry) => entry.remark],
      ['Status', (entry) => entry.status],
    ],
    { quote: 'needed' },
  );
