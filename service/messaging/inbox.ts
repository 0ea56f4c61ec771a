import { type Paise, rupees } from '../../contract/money.ts';
import { operator_words, type RechargeState } from '../../contract/recharge.ts';
import { insert } from '../database/sql.ts';
import { account_by_username, available_balance } from '../frame/account.ts';
import { log } from '../frame/log.ts';
import { capitalised, cut } from '../frame/text.ts';

type NoticeKind = 'info' | 'offer' | 'alert' | 'success' | 'recharge' | 'money';

type Notice = { kind: NoticeKind; title: string; body: string; link?: string };

/** Stands in a money notice for what can be spent after the movement, which the database fills in. */
const BALANCE = '{balance}';

type Addressed = readonly [user_id: number, notice: Notice];

const VALUES = `(?, ?, ?, LEFT(REPLACE(?, '${BALANCE}',
  (SELECT CONCAT('₹', balance - COALESCE(backup_balance, 0)) FROM loginusers WHERE id = ?)), 600), ?, NOW())`;

/** A failed notice never undoes a payment. When the server ended the transaction, `atomic` knows. */
async function write_all(notices: Addressed[]): Promise<void> {
  if (notices.length === 0) return;
  try {
    await insert(
      `INSERT INTO app_notif (user_id, kind, title, body, link, created_at)
       VALUES ${notices.map(() => VALUES).join(', ')}`,
      notices.flatMap(([user_id, { kind, title, body, link = '' }]) => [
        user_id,
        kind,
        cut(title, 90),
        body,
        user_id,
        cut(link, 300),
      ]),
    );
  } catch (error) {
    log('notify', error, `for account ${notices.map(([user_id]) => user_id).join(', ')}:`);
  }
}

const write = (user_id: number, notice: Notice): Promise<void> => write_all([[user_id, notice]]);

export const notify_user = (user_id: number, kind: NoticeKind, title: string, body: string, link = '') =>
  write(user_id, { kind, title, body, link });

const amount_text = (amount: Paise) => `₹${rupees(amount)}`;

/** Tells the member how his recharge or bill payment ended. */
export async function notify_recharge(
  user_id: number,
  state: RechargeState,
  number: string,
  operator: string,
  amount: Paise,
  reference = '',
): Promise<void> {
  const what = `${amount_text(amount)} recharge of ${number} (${capitalised(operator_words(operator))})`;
  const [title, body] = {
    success: ['Recharge successful', `${what} is done.${reference && ` Ref: ${reference}`}`],
    failed: ['Recharge failed', `${what} failed. The amount is back in your wallet.`],
    pending: ['Recharge in process', `${what} is being processed. You will be told the result.`],
  }[state] as [string, string];
  await write(user_id, { kind: 'recharge', title, body, link: '/user/reports' });
}

const MODE_WORDS: Record<string, string> = {
  COMMISSION: 'commission',
  PORTAL: 'wallet transfer',
  PAYOUT: 'payout',
  NSDLPAN: 'NSDL PAN',
  NSDL: 'NSDL PAN service',
  FINDPAN: 'Find PAN',
  PANCARD: 'PAN 2.0',
  'UTI 2.0': 'PAN 2.0 service',
  UTIAGENT: 'UTI PAN',
  COUPON: 'UTI token',
  PSAACTIVE: 'PSA activation',
  UPIATM: 'UPI ATM',
  INSURANCE: 'insurance',
  INSURANCEPOLICY: 'insurance',
  BANKACC: 'bank account opening',
  BANKAGENT: 'bank agent onboarding',
  REFER: 'referral bonus',
  SHOP: 'shop cashback',
  IDACTIVE: 'ID activation',
  ELECTRICITY: 'electricity bill',
  FASTAG: 'FASTag',
  LPGCYLINDER: 'gas bill',
  LOANPAY: 'loan EMI',
};

function money_notice(type: 'debit' | 'credit', amount: Paise, mode: string, remark: string): Notice | null {
  const known = mode.trim().toUpperCase();
  // Recharges tell their own story.
  if (known === 'RECHARGE' || amount <= 0) return null;
  const word = MODE_WORDS[known] ?? capitalised(known);
  const sum = amount_text(amount);
  const notice = (title: string, what: string): Notice => ({
    kind: 'money',
    title,
    body: `${what}. Wallet balance ${BALANCE}.`,
    link: '/user/reports',
  });
  if (type === 'debit') return notice('Payment successful', `${sum} debited for ${word}`);
  if (/refund/i.test(remark)) return notice('Refund received', `${sum} refunded to your wallet (${word})`);
  if (known === 'COMMISSION') return notice('Commission received', `${sum} credited as commission`);
  const title = known === 'REFER' ? 'Referral bonus received' : 'Money added to wallet';
  return notice(title, known === 'PORTAL' ? `${sum} credited` : `${sum} credited (${word})`);
}

/** Part of every movement, in its transaction. */
export async function notify_money(
  user_id: number,
  type: 'debit' | 'credit',
  amount: Paise,
  mode: string,
  remark: string,
): Promise<void> {
  const notice = money_notice(type, amount, mode, remark);
  if (notice) await write(user_id, notice);
}

/** The same for several accounts that are credited together. */
export const notify_credits = (
  credits: Array<{ id: number; amount: Paise; mode: string; remark: string }>,
): Promise<void> =>
  write_all(
    credits.flatMap(({ id, amount, mode, remark }): Addressed[] => {
      const notice = money_notice('credit', amount, mode, remark);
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
