/*
 * Types the single answer from which the dashboard's panels take their parts. They are gone at run
 * time, so nothing here checks what the server sends.
 */
import type { WaitingCounts } from '../../../contract/console.ts';
import type { ServiceSwitches } from '../../../contract/services.ts';

/** The state of the platform. Amounts are rupees with two decimals, as text. */
export type Dashboard = {
  waiting: WaitingCounts;
  money: Record<string, string>;
  wallet_total: string;
  /**
   * Rows are found by status regardless of case, and a status may be missing.
   */
  recharge_today: { status: string; n: number; amt: string }[];
  trend: Day[];
  coupons_waiting: { type: string; n: number }[];
  services: ServiceSwitches;
  business: {
    key: string;
    label: string;
    link: string;
    today: number;
    waiting_today: number;
    amount_today: string;
    month: number;
    amount_month: string;
  }[];
  users_total: number;
  users_today: number;
  network: { key: string; label: string; users: number; active: number; balance: string }[];
  top_users: { username: string; owner_name: string; n: number; amt: string }[];
  apis: { api_id: number; api_name: string; status: string; pending: number }[];
  disk_is_filling: boolean;
};

/**
 * `date` starts as year-month-day, since the chart cuts day and month out by position.
 */
export type Day = { date: string; amt: string; n: number };
