/** A message in a member's inbox. */
export type InboxMessage = {
  id: number;
  kind: string;
  title: string;
  body: string;
  /** An in-app route, an https address, or empty. */
  link: string;
  image: string;
  created_at: string;
  read: boolean;
  /** Sent by an administrator; the others are written by the service itself. */
  admin: boolean;
};

/** A top account has a notice for every sale below it: counting stops here. */
export const MOST_COUNTED = 10_000;
