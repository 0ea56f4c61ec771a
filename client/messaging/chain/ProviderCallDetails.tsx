import type { ProviderCall } from '../../../contract/messages.ts';
import { StatusPill } from '../../kit/Badge.tsx';
import { Wire } from '../../kit/Wire.tsx';

export const ResultPill = ({ ok }: { ok: boolean }) => <StatusPill s={ok ? 'success' : 'failed'} />;

/** A mail server has no such code, and neither has silence. */
export const httpWords = (code: number) => (code > 0 ? ` · HTTP ${code}` : '');

/** One attempt to send a message: what left, and what the provider said. */
export const ProviderCallDetails = ({ provider, http_code, ok, request, reply }: ProviderCall) => (
  <div className="grid grid-cols-1 gap-2 text-dense">
    <p>
      <b className="font-semibold">{provider}</b>
      {httpWords(http_code)} · <ResultPill ok={ok === '1'} />
    </p>
    <Wire label="Request" text={request || '(not recorded)'} />
    <Wire label="Response" text={reply ?? ''} />
  </div>
);
