/*
 * Shows a logged HTTP call as a fold: the title gives its label, status, method and time, and
 * inside are the address, both bodies and a button that copies it all as plain text.
 */
import type { HubbleCall } from '../../../contract/gift-desk.ts';
import { Badge } from '../../kit/Badge.tsx';
import { dotted } from '../../kit/dotted.ts';
import { Fold } from '../../kit/Fold.tsx';
import { dateText } from '../../kit/format.ts';
import { Wire } from '../../kit/Wire.tsx';
import { CopyAction } from '../CopyAction.tsx';

/**
 * Only the 2xx range counts as success: 204 does, while 302 and 500 do not.
 */
export const wentWell = ({ http_code }: HubbleCall) => http_code >= 200 && http_code < 300;

/**
 * One fact to a line, ready for pasting. An empty request is written as (none), so it does not
 * look cut off.
 */
const asText = ({ label, created_at, method, url, http_code, request, response }: HubbleCall) =>
  [
    `${label} - ${created_at}`,
    `${method} ${url}`,
    `HTTP ${http_code}`,
    `Request: ${request || '(none)'}`,
    `Response: ${response}`,
  ].join('\n');

/** One call to Hubble, which opens to what was sent and what came. */
export const LoggedCall = ({ call, server }: { call: HubbleCall; server?: string }) => (
  <Fold
    title={
      <span className="block py-1.5">
        {call.label} <Badge tone={wentWell(call) ? 'ok' : 'bad'}>HTTP {call.http_code}</Badge>
        <span className="block font-normal text-sm text-soft">
          {dotted(call.method, server, dateText(call.created_at))}
        </span>
      </span>
    }
  >
    <p className="selectable wrap-anywhere text-sm text-soft">{call.url}</p>
    <Wire label="Request" text={call.request} />
    <Wire label="Answer" text={call.response} />
    <CopyAction text={asText(call)}>Copy this call</CopyAction>
  </Fold>
);
