/*
 * Shows one member's KYC in a sheet and lets a permitted person approve or reject it. The detail
 * is loaded by id; its data goes to `Evidence`, whose pictures report back as they are seen, and
 * the buttons open once every listed picture has reported. Approval goes straight to `decide`, a
 * rejection first through a confirmation. Either way the waiting counts and the parent's list are
 * refreshed afterwards.
 */
import { useState } from 'react';
import { state_name } from '../../../contract/indian-states.ts';
import type { KycDetail, KycProfile, KycRow } from '../../../contract/kyc.ts';
import { failedWith } from '../../frame/api.ts';
import { usePermission } from '../../frame/session.tsx';
import { StatusPill } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { ConfirmDialog } from '../../kit/ConfirmDialog.tsx';
import { dotted } from '../../kit/dotted.ts';
import { Facts } from '../../kit/Facts.tsx';
import { dateText } from '../../kit/format.ts';
import { Loaded } from '../../kit/Loaded.tsx';
import { formatDocDate } from '../../kit/loose-date.ts';
import { ErrorBox, WarningBox } from '../../kit/MessageBox.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { Skeleton } from '../../kit/Skeleton.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { recountWaiting } from '../../shell/useWaitingCounts.ts';
import { orDash } from '../words.ts';
import { KycPicture } from './KycPicture.tsx';
import { ekycFieldLabels, kycPictureLabels } from './labels.ts';

/**
 * Rows appear in the order written here. A birth date or state that the helpers give no text for
 * is shown as it was stored, so odd input stays visible to whoever compares it with the papers.
 */
const linesOf = (profile: KycProfile) =>
  Object.entries({
    Mobile: profile.mobile_no,
    Email: profile.email_id,
    Shop: profile.shop_name,
    'Date of birth': formatDocDate(profile.dob) || profile.dob,
    Gender: profile.gender,
    PAN: profile.pan_no,
    Aadhaar: profile.uid_no,
    Address: profile.address,
    'State / PIN': dotted(state_name(profile.state) || profile.state, profile.pin_code),
    Registered: profile.date_time && dateText(profile.date_time),
  }).map(([label, value]) => [label, orDash(value)] as const);

/** What was typed stands beside the pictures that it is compared with. */
const Evidence = ({
  id,
  profile,
  method,
  ekyc,
  images,
  lost,
  onSeen,
}: KycDetail & { id: number; onSeen: (kind: string) => void }) => (
  <div className="grid grid-cols-1 items-start gap-x-8 gap-y-4 text-dense wide:grid-cols-2">
    <div>
      <p className="flex items-center gap-2 text-soft">
        <StatusPill s={orDash(profile.kyc_status)} /> {method}
      </p>
      <Facts rows={linesOf(profile)} />
      {Object.keys(ekyc).length > 0 && (
        <>
          <h3 className="mt-4 font-semibold text-lg">Aadhaar e-KYC data</h3>
          <Facts
            rows={Object.entries(ekyc).map(([key, value]) => [ekycFieldLabels[key] ?? key, orDash(value)])}
          />
        </>
      )}
    </div>
    <div className="grid grid-cols-2 gap-3">
      <h3 className="col-span-2 font-semibold text-lg">Documents</h3>
      {images.length + lost.length === 0 && <p className="text-soft">No pictures saved.</p>}
      {lost.length > 0 && (
        <div className="col-span-2">
          <WarningBox>
            Sent, but lost or damaged here: {lost.map((kind) => kycPictureLabels[kind]).join(', ')}. After a
            rejection the member can send all pictures again.
          </WarningBox>
        </div>
      )}
      {images.map((kind) => (
        <KycPicture key={kind} id={id} kind={kind} onSeen={() => onSeen(kind)} />
      ))}
    </div>
  </div>
);

export function KycViewModal({
  row,
  onChanged,
  onClose,
}: {
  /**
   * Gives the id, and the names for the title until the detail has loaded.
   */
  row: KycRow;
  onChanged: () => unknown;
  onClose: () => void;
}) {
  const { id } = row;
  // Loads again when `id` changes. `decide` also reloads it by hand after a lost race.
  const detail = useLoad(() => callAdmin<KycDetail>('kyc_detail', { id, _quiet: true }), [id]);
  const { err, busy, run } = useAction();
  const [rejecting, setRejecting] = useState(false);
  // Takes both names from one source, the loaded profile or else the whole row; it does not mix
  // them field by field.
  const { owner_name, username } = detail.data?.profile ?? row;
  // Of the papers that stand there now: a rejection deletes them, so nobody decides about what he has not seen.
  const [seen, setSeen] = useState<readonly string[]>([]);
  // Ties a kind to its submission. With submission 7 seen as "7 pan_image", a new submission 8
  // asks for "8 pan_image", so the old entry no longer counts.
  const paper = (kind: string) => `${detail.data?.submission} ${kind}`;
  // Without data the optional chain gives undefined, and its negation keeps the buttons locked
  // while loading. An empty list of images passes at once. Kinds in `lost` are not waited for; a
  // picture that is not found or is damaged still reports itself as seen. Repeated entries in
  // `seen` do no harm.
  const waits = !detail.data?.images.every((kind) => seen.includes(paper(kind)));
  // `usePermission()` stands first because a hook must run on every render, whatever the status
  // is.
  const decides = usePermission()('kyc_decide') && detail.data?.profile.kyc_status === 'Submitted';

  // `run` supplies `busy`, which locks both buttons during the call, and `err`, which the footer
  // shows.
  const decide = (decision: 'approve' | 'reject') =>
    void run(async () => {
      try {
        // The submission goes along so that the request names the papers that were looked at, not
        // just the member.
        await callAdmin('kyc_decide', { id, decision, submission: detail.data?.submission, _quiet: true });
        // Reached only on success; after a failure the sheet stays open with the message.
        onClose();
      } catch (failure) {
        // Somebody else was faster: the dialog shows what stands now.
        if (failedWith(failure, 'NOT_PENDING')) await detail.reload();
        // Thrown on after the reload so that `run` still learns of the failure. The fresh status
        // may hide the buttons, but the footer stays for the error.
        throw failure;
      } finally {
        // Runs after success and failure alike, since a failure may mean that the list is already
        // out of date.
        recountWaiting();
        onChanged();
      }
    });

  return (
    <Sheet
      broad
      title={orDash(owner_name)}
      note={`@${username}`}
      onClose={onClose}
      footer={
        (decides || err) && (
          <div className="grid gap-3">
            <ErrorBox msg={err} />
            {decides && waits && (
              <p className="text-dense text-soft">You can decide when every picture is shown.</p>
            )}
            {decides && (
              <div className="grid grid-cols-2 gap-3">
                <Button kind="danger" disabled={busy || waits} onClick={() => setRejecting(true)}>
                  Reject
                </Button>
                <Button disabled={busy || waits} onClick={() => decide('approve')}>
                  Approve
                </Button>
              </div>
            )}
          </div>
        )
      }
    >
      <Loaded of={detail} waiting={<Skeleton className="h-150 wide:h-125" />}>
        {(found) => (
          <Evidence
            key={found.submission}
            id={id}
            {...found}
            onSeen={(kind) => setSeen((all) => [...all, paper(kind)])}
          />
        )}
      </Loaded>
      {rejecting && (
        <ConfirmDialog
          danger
          title="Reject KYC"
          action="Reject and delete"
          onConfirm={() => decide('reject')}
          onClose={() => setRejecting(false)}
        >
          Reject this KYC? Uploaded documents will be deleted.
        </ConfirmDialog>
      )}
    </Sheet>
  );
}
