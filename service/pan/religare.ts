// e-PAN is done on Religare's own portal. We only sign the shop in there; no money moves and nothing is stored.

import type { PortalLogin } from '../../contract/pan.ts';
import { today } from '../frame/clock.ts';
import { outside } from '../frame/config.ts';
import { ApiException } from '../frame/errors.ts';
import { http_post_json } from '../frame/http.ts';
import { text_in } from '../frame/json.ts';
import { secret } from '../frame/secrets.ts';
import { server_host, site } from '../frame/site.ts';

/**
 * Adds the token to the fields and gives back the verdict with a reader for the answer's texts. A
 * missing answer becomes a message without a StatusCode, so callers meet it as an ordinary
 * refusal.
 */
async function religare_call(path: string, payload: Record<string, string>) {
  const base = outside('religare');
  const Token = await secret('religare_token');
  if (!base || !Token) throw new ApiException('e-PAN provider is not configured.', 'CONFIG');
  const answer = (await http_post_json(base + path, { Token, ...payload })) ?? { Message: 'No response' };
  const said = (field: string) => text_in(answer, field);
  return { ok: said('StatusCode') === '1', said };
}

export async function religare_login(username: string): Promise<PortalLogin> {
  const { ok, said } = await religare_call('/authenticate', {
    RetailerID: username,
    LogoUrl: `https://${server_host()}/img/kavro_logo.png`,
    Copyright: `© ${today().slice(0, 4)}`,
    FirmName: (await site()).webname || 'Kavro',
    ServiceId: '154',
  });
  const token = said('Data.Token');
  // A StatusCode of 1 is not enough: without a token the shop could not be signed in.
  if (!ok || !token)
    throw new ApiException(`Authentication Failed: ${said('Message') || 'Unknown error.'}`, 'GATEWAY_ERROR');
  // Nothing is posted here. The caller gets the address, the field name and the token to post
  // there.
  return { post_url: `${outside('religare')}/Login/Authenticate`, field: 'authentication', token };
}

export async function religare_track(ack_no: string) {
  const { ok, said } = await religare_call('/PancardStatus', { PancardrefId: ack_no });
  if (!ok) throw new ApiException(said('Message') || 'No response', 'NOT_FOUND');
  // Missing numbers show as a dash, and a PAN that is not given yet shows as "Processing".
  return {
    txn_id: said('TxnId') || '-',
    ack_no: said('AckNo') || '-',
    status: said('Message').toUpperCase(),
    pan: said('PAN').toUpperCase() || 'Processing',
  };
}
