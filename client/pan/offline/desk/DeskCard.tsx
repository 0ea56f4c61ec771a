/*
 * Presents one application to the office, with its facts, its progress and the buttons that its
 * state and the person's permissions allow. The row is the source for the badge, the stages and
 * the conditions around each button; only the PAN being typed and the ticked correction fields are
 * kept here. Deeds run through the shared deeds object, either at once with act or through ask.
 * Opening the files or the review is left to the caller.
 */
import { type ComponentProps, useState } from 'react';
import { Link } from 'react-router';
import { CORRECTED, type DeskApplication } from '../../../../contract/pan-offline.ts';
import { openFile } from '../../../frame/payment-page.ts';
import { useAuth, usePermission } from '../../../frame/session.tsx';
import { Badge } from '../../../kit/Badge.tsx';
import { Button, buttonLook } from '../../../kit/Button.tsx';
import { Card } from '../../../kit/Card.tsx';
import { Checkbox } from '../../../kit/Checkbox.tsx';
import { Facts } from '../../../kit/Facts.tsx';
import { dateText, formatMoney } from '../../../kit/format.ts';
import { WarningBox } from '../../../kit/MessageBox.tsx';
import { TextField } from '../../../kit/TextField.tsx';
import type { Deeds } from '../../../office/useDeeds.tsx';
import { type Stage, Track } from '../Track.tsx';
import { typedPan } from '../words.ts';
import { byWhom, callAbout } from './calls.ts';
import { confirming, failing, holding, processing, recording } from './decisions.ts';
import { FilesPanel } from './FilesPanel.tsx';

interface Props {
  row: DeskApplication;
  deeds: Deeds;
  /**
   * The caller holds this state; the button wording and the panel below both follow it.
   */
  filesOpen: boolean;
  onFiles: () => void;
  onReview: () => void;
}

/**
 * The order of the tests is the order of importance. A hold hides everything else, then an
 * unaccepted status is shown, and only accepted applications are judged by their processing and
 * documents. For example, no hold, 'Success' and proc 'Done' gives 'Form ready', even if has_docs
 * is false.
 */
function badgeOf({ hold, status, proc, has_docs }: DeskApplication): Stage {
  if (hold) return ['On hold', 'bad'];
  if (status !== 'Success') return status === 'Pending' ? ['Confirming', 'wait'] : [status, 'bad'];
  if (proc) return [proc === 'Ready' ? 'PAN ready' : 'Form ready', 'ok'];
  return has_docs ? ['To process', 'wait'] : ['No documents', 'bad'];
}

/**
 * The key order is the order on the track. Values of different kinds are judged only by being
 * truthy, so a prefill_gen of 0 leaves Form unreached and 1 marks it. Each stage is judged
 * separately and does not depend on the one before.
 */
const stagesOf = ({ status, has_docs, proc, prefill_gen }: DeskApplication): Stage[] =>
  Object.entries({
    Applied: status === 'Success',
    Files: has_docs,
    Processed: proc,
    Form: prefill_gen,
    'PAN ready': proc === 'Ready',
  }).map(([name, reached]) => [name, reached ? 'ok' : 'none']);

/**
 * The spread comes last so that a caller's kind, such as 'main' or 'danger', replaces the plain
 * one.
 */
const Small = (button: ComponentProps<typeof Button>) => <Button kind="plain" size="small" {...button} />;

/** One application with all that the signed-in person may do to it. */
export function DeskCard({ row, deeds, filesOpen, onFiles, onReview }: Props) {
  const may = usePermission();
  // Separate from the single permissions: staff do not get the Submitted, Failed + refund or PAAM
  // answers controls, whatever else they may do.
  const isAdmin = useAuth().user?.usertype !== 'staff';
  // Passes through typedPan at each change, and the submit button stays disabled until it holds
  // exactly 10 characters.
  const [pan, setPan] = useState('');
  // Rebuilt by filtering CORRECTED at each change, so it keeps that order without duplicates,
  // however the boxes were ticked. The boxes show only for a processable 'csf' row.
  const [ticked, setTicked] = useState<readonly string[]>([]);
  // act is given a function to run, while ask is given a decision describing the deed. The buttons
  // that start either one are disabled by busy; those for files and review are not.
  const { busy, ask, act } = deeds;
  // An application can be accepted and held at once. The hold then takes away Process, the PAN
  // form and the Hold button, and offers Remove hold instead.
  const [accepted, pending, held] = [row.status === 'Success', row.status === 'Pending', row.hold > 0];
  // Governs both the Process button and the correction boxes. Missing documents do not hide the
  // button but disable it.
  const processable = accepted && !held && may('nsdl_process');
  const [badge, tone] = badgeOf(row);
  // Asks for the link at each click instead of keeping one, and runs inside act, so a failed call
  // rejects there.
  const openForm = async () => openFile((await callAbout<{ url: string }>('paam_prefill_link', row)).url);

  return (
    <Card
      aria-label={row.order_id}
      title={row.name}
      note={byWhom(row)}
      action={<Badge tone={tone}>{badge}</Badge>}
    >
      <div className="grid grid-cols-1 items-start gap-x-8 gap-y-3 text-dense side:grid-cols-[minmax(0,2fr)_minmax(0,3fr)]">
        <Facts
          rows={[
            ['Order', row.order_id],
            ['Ack no.', row.ack_no || '—'],
            ['Amount', formatMoney(row.amount)],
            ['Forms made', row.prefill_gen > 0 && row.prefill_gen],
            ['Reason', !accepted && row.remark.slice(0, 160)],
          ]}
        />
        <div className="grid grid-cols-1 gap-3">
          <Track stages={stagesOf(row)} />
          {held && <WarningBox>Hold reason: {row.hold_reason}</WarningBox>}
          {row.proc === 'Ready' && row.issued_pan && (
            <p className="font-semibold text-ok">
              PAN ready: {row.issued_pan} · {dateText(row.issued_at)}
            </p>
          )}
          {accepted && !held && row.proc && (
            <form
              className="flex items-end gap-2"
              onSubmit={(event) => {
                // Keeps the browser from submitting the form itself and reloading the page.
                event.preventDefault();
                // The callback empties the field; it is handed to recording and not called here,
                // so the typed PAN is still there while the question is open.
                ask(recording(row, pan, () => setPan('')));
              }}
            >
              <TextField
                label="PAN number"
                autoComplete="off"
                className="min-w-0 max-w-56 flex-1"
                value={pan}
                onChange={(typed) => setPan(typedPan(typed))}
              />
              <Button type="submit" className="min-h-12" disabled={busy || pan.length !== 10}>
                {row.proc === 'Ready' ? 'Change PAN' : 'PAN ready'}
              </Button>
            </form>
          )}
          {processable && row.kind === 'csf' && (
            <fieldset className="flex flex-wrap gap-x-4">
              <legend className="text-soft">Fields checked on the correction form:</legend>
              {CORRECTED.map((field) => (
                <Checkbox
                  key={field}
                  label={field}
                  checked={ticked.includes(field)}
                  onChange={(on) =>
                    setTicked(CORRECTED.filter((each) => (each === field ? on : ticked.includes(each))))
                  }
                />
              ))}
            </fieldset>
          )}
          <div className="flex flex-wrap gap-2">
            {processable && (
              <Small
                kind={row.proc ? 'plain' : 'main'}
                disabled={busy || !row.has_docs}
                onClick={() => ask(processing(row, ticked))}
              >
                {row.proc === 'Done' ? 'Regenerate form' : 'Process'}
              </Small>
            )}
            {pending && may('check_status') && (
              <Small kind="main" disabled={busy} onClick={() => act(() => callAbout('paam_check', row))}>
                Check with PAAM
              </Small>
            )}
            {accepted && may('nsdl_docs') && (
              <Small aria-expanded={filesOpen} onClick={onFiles}>
                {filesOpen ? 'Hide files' : 'Review files'}
              </Small>
            )}
            {(may('nsdl_review') || may('nsdl_edit')) && <Small onClick={onReview}>Review application</Small>}
            {accepted && row.prefill_gen > 0 && (
              <Small disabled={busy} onClick={() => act(openForm)}>
                Download form
              </Small>
            )}
            {accepted && !held && (
              <Small disabled={busy} onClick={() => ask(holding(row))}>
                Hold
              </Small>
            )}
            {held && (
              <Small
                disabled={busy}
                onClick={() => act(() => callAbout('paam_unhold', row).then(() => 'Hold removed.'))}
              >
                Remove hold
              </Small>
            )}
            {pending && isAdmin && (
              <>
                <Small disabled={busy} onClick={() => ask(confirming(row))}>
                  Submitted
                </Small>
                <Small kind="danger" disabled={busy} onClick={() => ask(failing(row))}>
                  Failed + refund
                </Small>
              </>
            )}
            {isAdmin && (
              <Link
                to={`/admin/paam-log?id=${row.id}`}
                className={buttonLook({ kind: 'quiet', size: 'small' })}
              >
                PAAM answers
              </Link>
            )}
          </div>
        </div>
      </div>
      {filesOpen && <FilesPanel row={row} deeds={deeds} />}
    </Card>
  );
}
