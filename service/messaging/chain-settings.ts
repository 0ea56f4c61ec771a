import { data_file } from '../frame/config.ts';
import { read_settings, save_failed, with_file, write_whole } from '../frame/data-files.ts';
import { is_record } from '../frame/json.ts';
import { per_request } from '../frame/request.ts';

/** A reply counts as accepted when its field `key` holds `value`. */
export type SuccessRule = { key: string; value: string };

/** A text registered at PNS Chat, and which of our variables fills each of its places. */
type PnsText = { sid?: string; params?: Record<string, string> };
type PnsWhatsApp = { wid?: string; body?: string[]; button?: string };

type ChainSettings = {
  /** Channel keys in the administrator's order. */
  order: string[];
  off: string[];
  judge: Record<string, SuccessRule>;
  pns: {
    authkey: string;
    sender: string;
    pe_id: string;
    sms_map: Record<string, PnsText>;
    wa_map: Record<string, PnsWhatsApp>;
  };
};

const FILE = 'smschain.json';

const texts = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((one) => typeof one === 'string') : [];

const text = (value: unknown, absent: string): string => (typeof value === 'string' ? value : absent);

const map = <T>(value: unknown, absent: Record<string, T>): Record<string, T> =>
  is_record(value) ? (value as Record<string, T>) : absent;

/** The settings of the delivery chain, as they were when this request first asked. */
export const smsch_cfg = (): ChainSettings =>
  per_request('smschain', () => {
    const file = read_settings(FILE);
    const pns = map<unknown>(file.pns, {});
    const rules = Object.entries(map<unknown>(file.judge, {})).filter(([, rule]) => is_record(rule));
    return {
      order: texts(file.order),
      off: texts(file.off),
      judge: Object.fromEntries(
        rules.map(([channel, rule]) => {
          const { key, value } = rule as Record<string, unknown>;
          return [channel, { key: String(key ?? ''), value: String(value ?? '') }];
        }),
      ),
      pns: {
        authkey: text(pns.authkey, ''),
        sender: text(pns.sender, 'KAVRO'),
        pe_id: text(pns.pe_id, ''),
        sms_map: map<PnsText>(pns.sms_map, { OTP: { sid: '32346', params: { otp: 'OTP' } } }),
        wa_map: map<PnsWhatsApp>(pns.wa_map, { OTP: { wid: '21973', body: ['OTP'], button: 'OTP' } }),
      },
    };
  });

/** Saves the settings for the requests that follow. */
export async function smsch_store(settings: ChainSettings): Promise<void> {
  const content = JSON.stringify(settings, null, 2);
  const failed = save_failed('Could not save the SMS settings (folder not writable).', 'SERVER');
  await with_file(FILE, () => write_whole(data_file(FILE), content, 0o600)).catch(failed);
}
