/*
 * Converts between the chain as the service gives it and the flat text that the form edits.
 * `formOf` joins lists and pairs into comma-separated text, and `settingsOf` splits them again and
 * leaves out what is incomplete. The two must stay in step, or saving an untouched form would
 * alter the settings.
 */
import type { Chain, SuccessRule } from '../../../contract/messages.ts';

/** What PNS Chat needs for one type of message, as it is typed. */
export type TemplateIds = { sid: string; params: string; wid: string; body: string; button: string };

export const NO_IDS: TemplateIds = { sid: '', params: '', wid: '', body: '', button: '' };

export type ChainForm = {
  order: string[];
  /**
   * Keys of the channels that are switched off. They keep their place in `order`.
   */
  off: string[];
  judge: Record<string, SuccessRule>;
  /** Only a new one: the saved key never comes here. */
  authkey: string;
  sender: string;
  pe_id: string;
  ids: Record<string, TemplateIds>;
};

export function formOf({ items, pns: { sender, pe_id, sms_map, wa_map } }: Chain): ChainForm {
  const idsOf = (type: string): TemplateIds => {
    // A type may stand in just one of the maps, so either side can be undefined and its fields
    // then become empty text.
    const [sms, whatsApp] = [sms_map[type], wa_map[type]];
    return {
      sid: String(sms?.sid ?? ''),
      params: Object.entries(sms?.params ?? {})
        .map((pair) => pair.join('='))
        .join(', '),
      wid: String(whatsApp?.wid ?? ''),
      body: [whatsApp?.body ?? []].flat().join(', '),
      button: whatsApp?.button ?? '',
    };
  };
  // The keys of both maps are merged, so a type found in both gets one entry, with its SMS and
  // WhatsApp fields together.
  return {
    order: items.map(({ key }) => key),
    off: items.filter(({ off }) => off).map(({ key }) => key),
    judge: Object.fromEntries(items.flatMap(({ key, judge }) => (judge ? [[key, judge]] : []))),
    authkey: '',
    sender,
    pe_id,
    ids: Object.fromEntries(Object.keys({ ...sms_map, ...wa_map }).map((type) => [type, idsOf(type)])),
  };
}

/**
 * Keeps empty pieces: "USER, ," gives 'USER', '' and ''. Callers filter them out.
 */
const pieces = (text: string, between: string) => text.split(between).map((piece) => piece.trim());

/** "otp=OTP, name=NAME" */
const pairsIn = (text: string) =>
  Object.fromEntries(
    pieces(text, ',')
      .map((pair) => pieces(pair, '='))
      .filter(([name, value]) => name && value),
  );

/** What is saved. An entry without its id, or a rule without its field, is none. */
export function settingsOf({ order, off, judge, ids, ...account }: ChainForm) {
  // Builds one map from the entries whose given id is not blank. A type with both `sid` and `wid`
  // lands in both maps, and one with neither in none.
  const entries = <Entry>(id: 'sid' | 'wid', rest: (typed: TemplateIds) => Entry) =>
    Object.fromEntries(
      Object.entries(ids)
        .filter(([, typed]) => typed[id].trim())
        .map(([type, typed]) => [type, { [id]: typed[id].trim(), ...rest(typed) }]),
    );
  return {
    order,
    off,
    judge: Object.fromEntries(Object.entries(judge).filter(([, rule]) => rule.key.trim())),
    pns: {
      ...account,
      sms_map: entries('sid', ({ params }) => ({ params: pairsIn(params) })),
      wa_map: entries('wid', ({ body, button }) => ({
        body: pieces(body, ',').filter(Boolean),
        button: button.trim(),
      })),
    },
  };
}

/**
 * `change` takes just the fields that differ, but each of them in full, since it replaces the
 * former value.
 */
export type Editing = { chain: Chain; form: ChainForm; change: (changes: Partial<ChainForm>) => void };
