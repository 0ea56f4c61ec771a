// A request as it comes in: who may send how much, and what it holds.

import type { FastifyRequest } from 'fastify';
import { tell_of_wrong_pins } from './accounts/owner-news.ts';
import { UPLOAD_MB } from './endpoints.ts';
import { ApiException } from './frame/answer.ts';
import { read_body, read_input } from './frame/body.ts';
import { own } from './frame/json.ts';
import { throttle } from './frame/limits.ts';
import { new_request, type PortalRequest, within } from './frame/request.ts';
import { require_session } from './frame/session.ts';

/** One account's uploads in a minute. Large JSON takes several times its size of memory while it is read. */
const UPLOADS = 12;
/** The same for the office, which imports lists of many thousand billers in parts. */
const OFFICE_UPLOADS = 240;

/**
 * What anybody may send. Strangers send only names and codes, and their requests wait in memory for their turn. Where
 * uploads go, whoever sends more shows his session first, or strangers would take their room.
 */
function usual_mb(module: string): number {
  if (module === 'auth') return 0.03;
  return own(UPLOAD_MB, module) ? 0.1 : 1;
}

/** Large bodies are taken from somebody whose session stands in a header: nothing else of his request is known yet. */
async function most_mb(module: string, sender: PortalRequest): Promise<number> {
  const most = own(UPLOAD_MB, module);
  if (!most) return usual_mb(module);
  const { id, usertype } = await within(sender, require_session);
  sender.account = id;
  const in_office = ['mainadmin', 'staff'].includes(usertype);
  if (module === 'admin' && !in_office) return usual_mb(module);
  await throttle(`upload:${id}`, in_office ? OFFICE_UPLOADS : UPLOADS, 60);
  return most;
}

/** What the caller asks, once all of it has come. */
export async function asked(call: FastifyRequest, module: string, path: string[]): Promise<PortalRequest> {
  const from = { headers: call.headers, remote: call.raw.socket.remoteAddress ?? '' };
  const sender = new_request(from);
  let allowed: Promise<number> | undefined;
  const allowance = () => (allowed ??= most_mb(module, sender));
  /** Only the office works on long lists; what members upload are files. */
  const may_send_lists = async () => module === 'admin' && (await allowance()) > usual_mb(module);
  const by = () => ({ name: within(sender, sender.whose_turn), is_member: sender.account > 0 });
  const raw = await read_body(call.raw, by, usual_mb(module), allowance);
  const query = call.url.replace(/^[^?]*\??/, '');
  const input = await read_input(
    new URLSearchParams(query),
    call.headers['content-type'] ?? '',
    raw,
    may_send_lists,
  );
  return new_request({
    ...from,
    ...input,
    module,
    path: path.filter(Boolean),
    query,
    method: call.method,
    raw,
    warn_owner: tell_of_wrong_pins,
    require_caller() {
      if (call.raw.socket.destroyed) throw new ApiException('You have hung up.', 'CLOSED');
    },
  });
}
