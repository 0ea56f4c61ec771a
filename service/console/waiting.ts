/*
 * Counts in a single query everything that waits for somebody's work. Each entry of COUNTS is the
 * end of a "SELECT COUNT(*) FROM", and its key becomes the column name in the answer. The Record
 * type makes the compiler ask for an entry when a badge is added. Where two tables feed one badge,
 * UNION ALL keeps equal ids of both, and the name "waiting" is there because MySQL wants one for a
 * derived table.
 */
import type { WaitingCounts, WaitingKey } from '../../contract/console.ts';
import { fetch_one } from '../database/sql.ts';
import { OPEN_QUERY } from '../messaging/desk/queries.ts';
import { WAITING_AT_DESK } from '../pan/offline/desk/queue.ts';
import { WAITING_PSA } from '../uti/psa/check.ts';
import { IS_PAYOUT } from '../wallet/payouts/request.ts';

/** What waits for somebody's work, by the key of its badge; each count reads one index. */
const COUNTS: Record<WaitingKey, string> = {
  addmoney: "paymentreq WHERE mode = 'ONLINE' AND status = 'process'",
  recharges: "recharges WHERE status = 'pending'",
  kyc: "loginusers WHERE kyc_status = 'Submitted'",
  users: "loginusers WHERE status = 'pending'",
  complaints: `complaint WHERE ${OPEN_QUERY}`,
  nsdl: "ekycpancard WHERE status = 'Pending'",
  panapi: WAITING_AT_DESK,
  utipan: "pancard WHERE status = 'Pending'",
  findpan: "findpan WHERE status = 'Pending'",
  coupons: "couponreq WHERE status = 'pending'",
  psa: `(SELECT id FROM ${WAITING_PSA} UNION ALL SELECT id FROM partner_psa WHERE status = 'pending') waiting`,
  bank: `(SELECT id FROM imb_accounts WHERE status = 'Pending'
    UNION ALL SELECT id FROM imb_agents WHERE status = 'pending') waiting`,
  payouts: `paymentreq WHERE ${IS_PAYOUT} AND status = 'process'`,
  disputes: "recharges WHERE is_dispute = 'Yes'",
};

/**
 * The entry for recharges becomes (SELECT COUNT(*) FROM recharges WHERE status = 'pending') AS
 * recharges, and the others follow after commas, so one row carries all the badges. Only the
 * constants above enter the SQL text.
 */
export const waiting_counts = async (): Promise<WaitingCounts> =>
  (await fetch_one<WaitingCounts>(
    `SELECT ${Object.entries(COUNTS)
      .map(([key, rows]) => `(SELECT COUNT(*) FROM ${rows}) AS ${key}`)
      .join(', ')}`,
  )) ?? {};
