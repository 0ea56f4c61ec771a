import type { PnsSettings, SuccessRule } from '../../contract/messages.ts';
import { change_settings, read_settings, save_failed } from '../frame/data-files.ts';
import { is_record, text_in } from '../frame/json.ts';
import { per_request } from '../frame/request.ts';

export type ChainSettings = {
  /** Channel keys in the administrator's order. */
  order: string[];
  off: string[];
  judge: Record<string, SuccessRule>;
  pns: PnsSettings & { authkey: string };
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
        sms_map: map<PnsSettings['sms_map'][string]>(pns.sms_map, {
          OTP: { sid: '32346', params: { otp: 'OTP' } },
        }),
        wa_map: map<PnsSettings['wa_map'][string]>(pns.wa_map, {
          OTP: { wid: '21973', body: ['OTP'], button: 'OTP' },
        }),
      },
    };
  });

/** Saves the settings for the requests that follow. Without a key the saved one stays. */
export async function smsch_store({ pns, ...chain }: ChainSettings): Promise<void> {
  const changed = (saved: Record<string, unknown>) => ({
    ...saved,
    ...chain,
    pns: { ...pns, authkey: pns.authkey || text_in(saved, 'pns.authkey') },
  });
  const failed = save_failed('Could not save the SMS settings (folder not writable).', 'SERVER');
  await change_settings(FILE, changed, 0o600).catch(failed);
}
