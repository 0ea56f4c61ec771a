/*
 * Lets a programmer browse the actions by group and open one to see its fields, a ready command
 * and its possible answers. The catalogue supplies the descriptions, while command and samples are
 * made for the address passed in. Two choices are kept apart: the group for the whole card, and
 * the shown answer within each endpoint.
 */
import { ChevronDown, Info } from 'lucide-react';
import { useState } from 'react';
import { Card } from '../../kit/Card.tsx';
import { Tabs } from '../../kit/Tabs.tsx';
import { type Endpoint, GROUPS } from './catalogue.ts';
import { commandOf } from './code.ts';
import { Code, CodeBlock, FieldList, Remark } from './pieces.tsx';
import { samplesAt } from './samples.ts';

export function Endpoints({ address }: { address: string }) {
  // Holds the value of the group, not the group itself; the list is found from it again at each
  // render. Cards are keyed by action, so on a change of group the old ones go, and with them what
  // was opened or chosen there.
  const [chosen, setChosen] = useState(GROUPS[0]!.value);
  return (
    <Card title="Endpoints">
      <p className="mb-2 text-soft">
        Every call is <Code>POST {address}</Code> with <Code>"action"</Code> and the fields below. Tap a name
        to open it.
      </p>
      <Tabs label="Endpoints" chips tabs={GROUPS} value={chosen} onChange={setChosen}>
        <div className="mt-2 grid grid-cols-1 gap-2">
          {GROUPS.find(({ value }) => value === chosen)?.endpoints.map((endpoint) => (
            <EndpointCard key={endpoint.action} address={address} endpoint={endpoint} />
          ))}
        </div>
      </Tabs>
    </Card>
  );
}

function EndpointCard({ address, endpoint }: { address: string; endpoint: Endpoint }) {
  const { action, title, text, fields, note } = endpoint;
  // Every action in the catalogue must have at least one sample here. Without it, the next line
  // would throw and break the page, not merely leave a gap.
  const samples = samplesAt(address)[action]!;
  // The status is both the tab and the way back to the sample. It must be unique within one
  // action, because find stops at the first match.
  const [word, setWord] = useState(samples[0]!.status);
  // The browser's own details element opens and closes the card, so no state is needed for it. An
  // action without fields, such as balance, shows no field list.
  return (
    <details className="group rounded-field border border-line">
      <summary className="flex min-h-12 cursor-pointer list-none items-center gap-3 rounded-field px-3 py-2 hover:bg-sunk">
        <span className="flex min-w-0 flex-1 flex-col gap-x-4 wide:flex-row wide:items-baseline">
          <code className="text-brand text-dense wide:w-44">{action}</code>
          <b className="font-semibold">{title}</b>
        </span>
        <ChevronDown aria-hidden className="size-5 shrink-0 text-faint transition group-open:rotate-180" />
      </summary>
      <div className="grid grid-cols-1 gap-3 px-3 pt-1 pb-3">
        <p className="text-soft">{text}</p>
        {fields.length > 0 && <FieldList fields={fields} usual="required" />}
        <CodeBlock text={commandOf(address, endpoint)} />
        <Tabs
          label={`Answers of ${action}`}
          tabs={samples.map(({ status }) => ({ value: status, label: status }))}
          value={word}
          onChange={setWord}
        >
          <CodeBlock
            text={JSON.stringify(
              samples.find(({ status }) => status === word),
              null,
              2,
            )}
          />
        </Tabs>
        {note && <Remark icon={Info}>{note}</Remark>}
      </div>
    </details>
  );
}
