/*
 * Decides the icon, colour, tag, badge, logo and call to action of a message. `notificationLook`
 * first finds the service that the message is about, by its link or else by its words, and from
 * that an operator's logo. Then the kind chooses the branch: recharges go by their outcome, money
 * notices by service or wallet wording, and the rest wear the service's look with their kind as a
 * badge, or just the kind's look.
 */
import {
  BadgePercent,
  Check,
  CircleCheck,
  CirclePlus,
  Clock,
  HandCoins,
  type LucideIcon,
  Megaphone,
  ReceiptText,
  TriangleAlert,
  Undo2,
  X,
} from 'lucide-react';
import { operatorLogoName, operatorLogoUrl } from '../logos/names.ts';
import { findServiceEntry, type MenuEntry, menuCatalogue } from '../menu.ts';
import type { InboxMessage } from './notifications.ts';

type Mark = { Icon: LucideIcon; color: string };

type NotificationLook = Mark & {
  tag: string;
  /** The address of an operator's picture. */
  logo?: string;
  badge?: Mark;
  /** What a tap does; empty when there is nothing to say. */
  cta: string;
};

/**
 * The route must match an entry of the menu to the letter, query included. `kinds` calls this
 * while the module loads, so a route that is renamed in the menu would break the import, not just
 * one icon.
 */
const iconOf = (route: string) => menuCatalogue.find((entry) => entry.to === route)!.i;

const GREEN = '#16a34a';
const RED = '#dc2626';
const AMBER = '#f59e0b';

const kinds: Record<string, Mark & { tag: string }> = {
  info: { Icon: Megaphone, color: '#2563eb', tag: 'Update' },
  offer: { Icon: BadgePercent, color: AMBER, tag: 'Offer' },
  alert: { Icon: TriangleAlert, color: RED, tag: 'Alert' },
  success: { Icon: CircleCheck, color: GREEN, tag: 'Good news' },
  recharge: { Icon: iconOf('/user/recharge?t=MOBILE'), color: '#0d9488', tag: 'Recharge' },
  money: { Icon: iconOf('/user/wallet'), color: '#7c3aed', tag: 'Wallet' },
  bill: { Icon: ReceiptText, color: '#ea580c', tag: 'Update' },
};
/**
 * `hasOwn` keeps a kind such as "constructor" from reaching what objects inherit; unknown kinds
 * look like "info".
 */
const kindOf = (kind: string) => (Object.hasOwn(kinds, kind) ? kinds[kind]! : kinds.info!);

/** Whether a message wears nothing but the looks of its kind. */
export const isPlain = (kind: string, look: NotificationLook) => look.tag === kindOf(kind).tag;

/** What a message is about, guessed from its words; the first that fits counts. */
const linkRoutes: ReadonlyArray<readonly [RegExp, string]> = [
  [/google\s*play/i, '/user/recharge?t=GOOGLEPLAY'],
  [/\bdth\b|tata\s*(sky|play)|dish\s*tv/i, '/user/recharge?t=DTH'],
  [/fastag/i, '/user/bills?c=FASTAG'],
  [/electricity|bijli/i, '/user/bills?c=ELECTRICITY'],
  [/\bgas\b|lpg/i, '/user/bills?c=LPGCYLINDER'],
  [/\bemi\b|loan/i, '/user/bills?c=LOANPAY'],
  [/bill/i, '/user/bills'],
  [/pan\s*2\.0|pancard|uti\s*2\.0/i, '/user/uti-pan'],
  [/nsdl/i, '/user/nsdl-pan'],
  [/find\s*pan/i, '/user/find-pan'],
  [/e-?pan/i, '/user/epan'],
  [/coupon|token/i, '/user/tokens'],
  [/insurance/i, '/user/insurance'],
  [/upi\s*atm|cash withdrawal/i, '/user/upi-atm'],
  [/bank\s*(account|agent)/i, '/user/bank-account'],
  [/mobile|prepaid|recharge|airtel|\bjio\b|vodafone|\bvi\b|bsnl/i, '/user/recharge?t=MOBILE'],
];

/**
 * Order decides: "electricity bill" fits both the electricity and the general bill pattern, and
 * gets the former because it stands higher. Specific patterns must therefore stay above general
 * ones.
 */
function guess(words: string) {
  const route = linkRoutes.find(([pattern]) => pattern.test(words))?.[1];
  return route === undefined ? undefined : findServiceEntry(route);
}

type Message = Pick<InboxMessage, 'kind' | 'title' | 'body' | 'link'>;

/**
 * A link that the menu knows beats the words. If it isn't known, the words are asked only for
 * recharges and for messages that don't lead into `/user/`; money notices have a stricter rule of
 * their own.
 */
function serviceOf({ kind, title, body, link }: Message): MenuEntry | undefined {
  const leads = link.startsWith('/user/');
  const linked = leads ? findServiceEntry(link) : undefined;
  if (linked) return linked;
  // What leads to the member's profile is about his account, also where it names his bank.
  if (kind !== 'money') return leads && kind !== 'recharge' ? undefined : guess(`${title} ${body}`);
  // Of money notices only "… debited for <service>." names one; the rest of its words are about the wallet.
  return /for [^.]+\./.test(body) && body.includes('debited') ? guess(body) : undefined;
}

/**
 * The operator is looked for in the first brackets of the body, so "recharge of 30 (Airtel Dth)"
 * gives "Airtel Dth"; without brackets the whole text is searched.
 */
function logoOf({ kind, title, body }: Message, service: MenuEntry | undefined) {
  const operator = /\(([^)]*)\)/.exec(body)?.[1] ?? `${title} ${body}`;
  const route = service?.to.toLowerCase() ?? '';
  // "dth" has to be asked first, since "/user/recharge?t=DTH" contains "recharge" as well.
  const type = route.includes('dth') ? 'DTH' : route.includes('recharge') ? 'MOBILE' : undefined;
  // A recharge notice without a recharge route, such as a bill payment, is still looked up, only
  // without a type.
  const name = type || kind === 'recharge' ? operatorLogoName(operator, type) : undefined;
  return name && operatorLogoUrl(name);
}

/**
 * Expects the title in lower case. Titles that name neither success nor failure count as pending
 * and get the amber clock.
 */
function rechargeLook(title: string): Omit<NotificationLook, 'logo'> {
  const [color, Icon] = title.includes('successful')
    ? [GREEN, Check]
    : /failed|rejected/.test(title)
      ? [RED, X]
      : [AMBER, Clock];
  const what = title.startsWith('bill') ? { Icon: ReceiptText, tag: 'Bill payment' } : kinds.recharge!;
  // `color` must follow the spread, because `kinds.recharge` brings a colour of its own that would
  // hide the outcome.
  return { ...what, color, badge: { Icon, color }, cta: 'View history' };
}

/**
 * Icons and colours are separate lists because they group differently: a bonus shares its icon
 * with added money but its colour with commission. In both, the first match counts, so "bonus
 * added" gets the plus sign in violet.
 */
const walletIcons: ReadonlyArray<readonly [RegExp, LucideIcon]> = [
  [/commission/, HandCoins],
  [/refund/, Undo2],
  [/added|bonus/, CirclePlus],
];
const walletColors: ReadonlyArray<readonly [RegExp, string]> = [
  [/commission|bonus/, '#7c3aed'],
  [/refund/, '#0ea5e9'],
  [/added/, GREEN],
];

const walletLook = (title: string): NotificationLook => ({
  tag: 'Wallet',
  Icon: walletIcons.find(([words]) => words.test(title))?.[1] ?? ReceiptText,
  color: walletColors.find(([words]) => words.test(title))?.[1] ?? '#6366f1',
  cta: title.includes('added') ? 'Open wallet' : 'View history',
});

/** How a message looks wherever it is shown. */
export function notificationLook(message: Message): NotificationLook {
  // The patterns for wallet and recharge titles know only lower case; the service patterns ignore
  // case and get the message as it came.
  const title = message.title.toLowerCase();
  const service = serviceOf(message);
  const logo = logoOf(message, service);
  // Leaves early, so a recharge takes only the logo from its service and never the service's icon
  // or tag.
  if (message.kind === 'recharge') return { ...rechargeLook(title), logo };

  // Without the tag, `mark` is just an icon and a colour, and can serve as the badge below.
  const { tag, ...mark } = kindOf(message.kind);
  const worn = service && { Icon: service.i, color: service.c, tag: service.n, logo };
  if (message.kind === 'money') {
    // "Money added to wallet" names no service and ends here, while "debited for electricity
    // bill." goes on with the look of that service.
    if (!worn) return walletLook(title);
    return { ...worn, badge: { Icon: Check, color: GREEN }, cta: 'View history' };
  }
  if (worn) return { ...worn, badge: mark, cta: `Open ${worn.tag}` };
  return { ...mark, tag, cta: message.link ? 'Open' : '' };
}
