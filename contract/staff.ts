export type Employee = {
  id: number;
  username: string;
  owner_name: string;
  mobile_no: string;
  email_id: string;
  status: string;
  perms: string[];
  /** NSDL Offline forms a day. */
  proc_cap: number;
  ip_list: string;
  last_login: string | null;
};

/** `catalog` has every right with its words. */
export type StaffList = { catalog: Record<string, string>; staff: Employee[] };

export const USUAL_PROC_CAP = 30;

/** Told once; only hashes of it are stored. */
export type SignInDetails = { username: string; password: string; pin: string };
