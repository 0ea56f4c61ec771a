import { BBPS_CATEGORIES, MKBILL_TYPE } from '../../contract/bills.ts';
import { is_refund, mode_words } from '../../contract/ledger-modes.ts';
import { type Paise, rupees } from '../../contract/money.ts';
import { operator_words, order_page, type RechargeState, sale_history } from '../../contract/recharge.ts';
import type { Condition } from '../database/conditions.ts';
import { type Write, write_all } from '../database/writes.ts';
import { account_by_username, available_balance } from '../frame/account.ts';
import { log } from '../frame/log.ts';
import { find_request } from '../frame/request.ts';
import { capitalised, cut } from '../frame/text.ts';

type NoticeKind = 'info' | 'offer' | 'alert' | 'success' | 'recharge' | 'money';

type Notice = {
  kind: NoticeKind;
  title: string;
  body: string;
  link?: string;
  /** Stands in the inbox without a toast or a count: it comes a thousand times a day, and nobody need act on it. */
  routine?: boolean;
};

/** Stands in a money notice for what can be spent after the movement, which the database fills in. */
const BALANCE = '{balance}';

type Addressed = readonly [user_id: number, notice: Notice];

/** Reading a wallet takes a lock on it, so only a text that names the balance does. */
const text = (user_id: number, body: string): Condition =>
  body.includes(BALANCE)
    ? [
        `REPLACE(?, '${BALANCE}',
           (SELECT CONCAT('₹', balance - COALESCE(backup_balance, 0)) FROM loginusers WHERE id = ?))`,
        body,
        user_id,
      ]
    : ['?', body];

/** The partner's program has just read the same in its answer, hundreds of times a day. */
const is_told = ({ kind }: Notice) =>
  ['recharge', 'money'].includes(kind) && find_request()?.module === 'partner';

/** A failed notice never undoes a payment. When the server ended the transaction, `atomic` knows. */
function writing(notices: Addressed[]): Write[] {
  if (notices.length === 0) return [];
  const rows = notices.map(([user_id, notice]): Condition => {
    const { kind, title, body, link = '', routine } = notice;
    const [sql, ...values] = text(user_id, body);
    return [
      `(?, ?, ?, LEFT(${sql}, 600), ?, NOW(), ${routine || is_told(notice) ? 'NOW()' : 'NULL'})`,
      user_id,
      kind,
      cut(title, 90),
      ...values,
      cut(link, 300),
    ];
  });
  return [
    {
      sql: `INSERT INTO app_notif (user_id, kind, title, body, link, created_at, read_at)
            VALUES ${rows.map(([sql]) => sql).join(', ')}`,
      values: rows.flatMap(([, ...values]) => values),
      failed: (error) =>
        log('notify', error, `for account ${notices.map(([user_id]) => user_id).join(', ')}:`),
    },
  ];
}

const write = (user_id: number, notice: Notice): Promise<void> => write_all(writing([[user_id, notice]]));

export const notify_user = (user_id: number, kind: NoticeKind, title: string, body: string, link = '') =>
  write(user_id, { kind, title, body, link });

const amount_text = (amount: Paise) => `₹${rupees(amount)}`;

type Sold = Record<'order_id' | 'operator_type' | 'operator' | 'number' | 'amount' | 'date', string>;

/**
 * Tells the member where his recharge or bill payment stands, and leads him to it. `confirmed`: he had complained of a
 * success. `again`: he had his money back, and it was debited a second time.
 */
export function recharge_notice(
  user_id: number,
  state: RechargeState | 'confirmed',
  { order_id, operator_type, operator, number, amount, date }: Sold,
  reference = '',
  again = false,
): Write[] {
  const history = sale_history(operator_type);
  const thing = history === 'bills' ? 'Bill payment' : 'Recharge';
  const what = `₹${amount} ${thing.toLowerCase()} of ${number} (${capitalised(operator_words(operator))})`;
  const [title, body] = {
    success: [
      `${thing} successful`,
      `${what} is done${again ? ', and was debited again' : ''}.${reference && ` Ref: ${reference}`}`,
    ],
    confirmed: [
      'Dispute rejected',
      `We have looked into it: ${what} was successful.${reference && ` Ref: ${reference}`}`,
    ],
    failed: [`${thing} failed`, `${what} failed. The amount is back in your wallet.`],
    pending: [`${thing} in process`, `${what} is being processed. You will be told the result.`],
  }[state] as [string, string];
  return writing([[user_id, { kind: 'recharge', title, body, link: order_page(history, order_id, date) }]]);
}

export const notify_recharge = async (...about: Parameters<typeof recharge_notice>): Promise<void> =>
  write_all(recharge_notice(...about));

/** The modes of what is paid for recharges and bills. */
const OF_SALES = ['RECHARGE', ...BBPS_CATEGORIES, MKBILL_TYPE];

type Moved = { type: 'debit' | 'credit'; amount: Paise; mode: string; reference: string; remark: string };

function money_notice({ type, amount, mode, reference, remark }: Moved): Notice | null {
  const known = mode.trim().toUpperCase();
  // Recharges and bills tell their own story.
  if (OF_SALES.includes(known) || amount <= 0) return null;
  const word = mode_words(known) ?? capitalised(known);
  const sum = amount_text(amount);
  const notice = (title: string, what: string): Notice => ({
    kind: 'money',
    title,
    body: `${what}. Wallet balance ${BALANCE}.`,
    link: '/user/reports',
  });
  if (type === 'debit' && known === 'COMMISSION')
    return notice('Commission taken back', `${sum} of commission taken back: its order failed`);
  const by_office = reference.startsWith('ADJ');
  if (type === 'debit' && by_office) return notice('Wallet corrected', `${sum} debited by the office`);
  // The bank transfer is still to be made.
  if (type === 'debit' && known === 'PAYOUT') return notice('Payout requested', `${sum} debited for it`);
  if (type === 'debit') return notice('Payment successful', `${sum} debited for ${word}`);
  if (is_refund({ type, mode, remark }))
    return notice(
      'Refund received',
      `${sum} refunded to your wallet ${by_office ? 'by the office' : `(${word})`}`,
    );
  if (known === 'COMMISSION')
    return { ...notice('Commission received', `${sum} credited as commission`), routine: true };
  const title = known === 'REFER' ? 'Referral bonus received' : 'Money added to wallet';
  return notice(title, known === 'PORTAL' ? `${sum} credited` : `${sum} credited (${word})`);
}

/** Part of every movement, in its transaction. */
export const money_notices = (movements: Array<readonly [{ id: number }, Moved]>): Write[] =>
  writing(
    movements.flatMap(([{ id }, movement]): Addressed[] => {
      const notice = money_notice(movement);
      return notice ? [[id, notice]] : [];
    }),
  );

/** A top-up has arrived. */
export async function notify_addmoney(username: string, credited: Paise): Promise<void> {
  try {
    const member = await account_by_username(username);
    if (!member) return;
    const body = `${amount_text(credited)} added to your wallet. Wallet balance ${amount_text(available_balance(member))}.`;
    await write(member.id, { kind: 'money', title: 'Money added to wallet', body, link: '/user/wallet' });
  } catch (error) {
    log('notify', error, `top-up of ${username}:`);
  }
}
