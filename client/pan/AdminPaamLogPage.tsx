/*
 * Shows the raw answers stored for one application as formatted JSON that can be copied. The
 * chosen id is held by useAddress, and the select field and the answers panel both work from it.
 * The list of applications is loaded once for the select field, while the answers are fetched by a
 * second call after a choice is made.
 */
import type { DeskApplication } from '../../contract/pan-offline.ts';
import { Card } from '../kit/Card.tsx';
import { CopyButton } from '../kit/CopyButton.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { ErrorBox } from '../kit/MessageBox.tsx';
import { SelectField } from '../kit/SelectField.tsx';
import { useAddress } from '../kit/useAddress.ts';
import { useLoad } from '../kit/useLoad.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { callAbout } from './offline/desk/calls.ts';

/**
 * An empty id stands for no choice, so the answers panel is not drawn and paam_log is not asked.
 */
const NONE_CHOSEN = { id: '' };
/**
 * Also the test for a list that may have been cut: 1000 rows bring up the hint about older ones,
 * 999 do not.
 */
const LISTED = 1000;

/** What PAAM has said about one application. */
export default function AdminPaamLog() {
  // The id is text here and becomes a number when handed to Answers. It also serves there as the
  // key, so another choice mounts a fresh panel and no answer of the previous application stays on
  // screen.
  const [{ id }, choose] = useAddress(NONE_CHOSEN);
  const { data, error } = useLoad(() =>
    callAdmin<DeskApplication[]>('paam_apps', { f: 'all', limit: LISTED, _quiet: true }),
  );
  return (
    <div className="grid max-w-4xl grid-cols-1 gap-3">
      <Card
        title="PAAM answers (log)"
        note="The answer PAAM gave when the application was sent, and to every Process (update / prefill) call."
      >
        <SelectField
          label="Application"
          placeholder="Choose an application…"
          value={id}
          onChange={(chosen) => choose({ id: chosen })}
          options={(data ?? []).map((row) => ({
            value: String(row.id),
            label: `${row.order_id} · ${row.name} · ${row.status}`,
          }))}
          hint={data?.length === LISTED && 'An older one is opened from its card in History & queue.'}
        />
      </Card>
      <ErrorBox msg={error} />
      {id && <Answers key={id} id={Number(id)} />}
    </div>
  );
}

function Answers({ id }: { id: number }) {
  const log = useLoad(() => callAbout<{ order_id: string }>('paam_log', { id }));
  // Undefined until the load is done, which does no harm because the text is drawn inside Loaded.
  const text = JSON.stringify(log.data, null, 2);
  return (
    <Loaded of={log}>
      {({ order_id }) => (
        <Card title={order_id} action={<CopyButton text={text} label="Copy" />}>
          <pre className="wrap-anywhere select-text whitespace-pre-wrap rounded-field bg-sunk p-3 text-sm">
            {text}
          </pre>
        </Card>
      )}
    </Loaded>
  );
}
