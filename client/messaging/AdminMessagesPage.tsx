/*
 * Shows the admin the logged sending attempts, beneath a card that sends a test code and a card of
 * gateway settings. One msg_log call supplies both the rows and the gateway configuration, so the
 * settings appear only once that answer is in. The test card receives the list's reload as its
 * onSent, and a reload fetches rows and settings together. Each row can open a story with the
 * details of its request and response.
 */
import type { ProviderCall } from '../../contract/messages.ts';
import { dotted } from '../kit/dotted.ts';
import { dateText } from '../kit/format.ts';
import { isAwaited } from '../kit/loads.ts';
import { LoadingBlock } from '../kit/Spinner.tsx';
import type { Column } from '../office/columns.tsx';
import { OfficeList } from '../office/OfficeList.tsx';
import { useList } from '../office/useList.ts';
import { callAdminEnvelope } from '../shell/callAdmin.ts';
import { GatewaySettings, type Gateways } from './chain/GatewaySettings.tsx';
import { httpWords, ProviderCallDetails, ResultPill } from './chain/ProviderCallDetails.tsx';
import { TestOtpCard } from './chain/TestOtpCard.tsx';
import { ListTitle } from './ListTitle.tsx';

type Logged = ProviderCall & {
  id: number;
  created_at: string;
  channel: string;
  template: string;
  target: string;
};

/**
 * The ok field is text, and only '1' gives a good result; '0' or an empty value does not. A reply
 * may be missing, and a long one is cut: of 5,000 characters the cell holds the first 200.
 */
const COLUMNS: Column<Logged>[] = [
  { head: 'Time', key: 'created_at', phone: 'under' },
  { head: 'Type', key: 'channel', minor: true },
  { head: 'Template', key: 'template', phone: 'under' },
  { head: 'To', key: 'target', phone: 'head' },
  { head: 'Result', cell: ({ ok }) => <ResultPill ok={ok === '1'} />, phone: 'end' },
  {
    head: 'Provider reply',
    // In columns of their own, provider and code would leave the reply no room.
    cell: ({ provider, http_code, reply }) => (
      <span>
        {provider + httpWords(http_code)}
        <span className="hidden truncate text-soft wide:block">{reply?.slice(0, 200)}</span>
      </span>
    ),
    phone: 'under',
    fills: true,
    minor: true,
  },
];

/** Why did a code not arrive? Every attempt to send something, with the provider's own words. */
export default function AdminMessages() {
  // Whatever load returns is kept whole in log.data, which is why the gateways can ride along
  // beside the rows without a request of their own.
  const log = useList({
    async load() {
      const { results, config } = await callAdminEnvelope('msg_log', { _quiet: true });
      return { rows: results as Logged[], gateways: config as Gateways };
    },
  });
  // The test card stands outside the loading switch, so it stays mounted while the list is
  // awaited.
  return (
    <div className="grid grid-cols-1 gap-4">
      <TestOtpCard onSent={log.reload} />
      {log.data && <GatewaySettings {...log.data.gateways} />}
      {isAwaited(log) ? (
        <LoadingBlock />
      ) : (
        <OfficeList
          label="Latest messages"
          of={log}
          count={<ListTitle>Latest messages</ListTitle>}
          columns={COLUMNS}
          empty="Nothing sent yet. Ask a customer to log in, or send a test SMS."
          story={(row) => ({
            title: 'Request / response',
            note: dotted(row.channel, row.template, row.target, dateText(row.created_at)),
            body: <ProviderCallDetails {...row} />,
          })}
        />
      )}
    </div>
  );
}
