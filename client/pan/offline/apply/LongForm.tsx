/*
 * Lays out the whole application around one draft that the caller owns. Typed text and files enter
 * it through setDraft, and checklist(draft) is worked out again at each render to feed the
 * progress line, the red marks and the checkout. What concerns the page alone is kept here: the
 * first try, the same-address choice, the files being prepared and the open messages. A payment
 * problem arrives from outside and is copied into an alert, so that it can be closed without
 * touching the payment.
 */
import { useEffect, useState } from 'react';
import { GENDERS, type PaamStatus, type Proofs } from '../../../../contract/pan-offline.ts';
import { callApi } from '../../../frame/api.ts';
import { CLASS } from '../../../frame/classes.ts';
import { Button } from '../../../kit/Button.tsx';
import { Card } from '../../../kit/Card.tsx';
import { ConfirmDialog } from '../../../kit/ConfirmDialog.tsx';
import { formatMoney } from '../../../kit/format.ts';
import { ErrorBox, WarningBox } from '../../../kit/MessageBox.tsx';
import { NoteLine } from '../../../kit/NoteLine.tsx';
import { Sheet } from '../../../kit/Sheet.tsx';
import { useLoad } from '../../../kit/useLoad.ts';
import { PaymentProblem } from '../../../paying/PaymentProblem.tsx';
import type { Problem } from '../../../paying/purchase.ts';
import type { Payment } from '../../../paying/usePayment.ts';
import { stateOptions } from '../words.ts';
import { Checkout } from './Checkout.tsx';
import { checklist } from './checklist.ts';
import { type Draft, isBegun, withCapacity } from './draft.ts';
import type { Filling } from './FieldGroup.tsx';
import { capacityOf, type Form, fieldsOf, isMinor } from './fields.ts';
import { Readiness } from './Readiness.tsx';
import { Sections } from './Sections.tsx';
import { TILES, UploadTile } from './UploadTile.tsx';

interface Props {
  draft: Draft;
  /**
   * Changes are given as a function of the draft before, so that a file which is ready late is
   * added to what was typed in the meantime.
   */
  setDraft: (change: (before: Draft) => Draft) => void;
  status: PaamStatus;
  payment: Payment;
  onEmpty: () => void;
}

/**
 * Keeps the three lists of proofs present, though empty, until the real ones are loaded.
 */
const NO_PROOFS: Proofs = { identity: [], address: [], dob: [] };

/**
 * Copies the fields of the group 'address' to the same names with ra_ in front. A field without a
 * value is copied as empty text, so nothing older stays behind in its copy.
 */
const withOwnAddress = (form: Form): Form => ({
  ...form,
  ...Object.fromEntries(fieldsOf('address').map(([name]) => [`ra_${name}`, form[name] ?? ''])),
});

/** The whole application on one page. */
export function LongForm({ draft, setDraft, status, payment, onEmpty }: Props) {
  const { f: form, files, edit } = draft;
  const proofs = useLoad(() => callApi<Proofs>('paampan', 'proofs', { _quiet: true }), [], 'paam-proofs');
  // Becomes true at the first press of the button and is not set back here. Until then no field is
  // shown as missing.
  const [tried, setTried] = useState(false);
  const [sameAddress, setSameAddress] = useState(false);
  // A count and not a flag, for several tiles can be at work at once: with two files the first to
  // finish takes it from 2 to 1, and the checkout keeps waiting for the other.
  const [preparing, setPreparing] = useState(0);
  const [uploadError, setUploadError] = useState('');
  const [alert, setAlert] = useState<Problem>();
  /** Not from what is typed now, or the form would move under the finger. */
  const [holdsLast, setHoldsLast] = useState(() => isBegun(draft));
  const [emptying, setEmptying] = useState(false);
  // The alert follows the payment, also back to nothing when the problem is cleared. A problem
  // with a known outcome brings up the offer to empty the form. With money 'unknown' the offer is
  // not brought up, and where it already stands its button is disabled, so the application is not
  // thrown away while its payment is open.
  useEffect(() => {
    setAlert(payment.problem);
    if (payment.problem && payment.problem.money !== 'unknown') setHoldsLast(true);
  }, [payment.problem]);

  const progress = checklist(draft);
  // same is a parameter because a state set in the same event is not yet visible in this render.
  // Ordinary edits leave it out and take the current choice.
  const change = (changes: Form, same = sameAddress) =>
    setDraft((before) => {
      // The merge comes first, so that the address copy takes what was just typed. While the
      // addresses are the same, an edit of an unrelated field writes the ra_ fields again too.
      const changed = withCapacity({ ...before.f, ...changes });
      return { ...before, f: same ? withOwnAddress(changed) : changed };
    });
  // The order of the spreads counts: loaded proofs replace the empty lists, and the lists named
  // after them win over both. Capacity offers a single option, the one that capacityOf gives for
  // the present form.
  const filling: Filling = {
    form,
    change,
    lists: {
      ...NO_PROOFS,
      ...proofs.data,
      gender: GENDERS,
      states: stateOptions(status.states),
      income: status.income,
      capacity: [capacityOf(form)],
    },
    // The mark depends on the current checklist, so it goes away as soon as the field no longer
    // counts as missing, without another press.
    errorOf(name) {
      const missing = tried && progress.missing.find((field) => field.name === name);
      return missing ? `Needed: ${missing.text}` : undefined;
    },
  };

  // Enter in a field would submit the form and reload the page, so the event is stopped; sending
  // goes through Checkout. noValidate keeps the browser's own messages away, since the checklist
  // names what is missing.
  return (
    <form
      noValidate
      autoComplete="off"
      onSubmit={(event) => event.preventDefault()}
      className={`${CLASS.keptWhileLocked} grid grid-cols-1 gap-3`}
    >
      {holdsLast && !edit && (
        <div className="grid grid-cols-1 gap-2">
          <WarningBox>The last application is still in this form.</WarningBox>
          <Button
            kind="plain"
            disabled={preparing > 0 || payment.problem?.money === 'unknown'}
            onClick={() => setEmptying(true)}
          >
            Empty it for another customer
          </Button>
        </div>
      )}
      <Readiness {...progress} action={edit ? 'Send correction' : 'Continue'} />
      {edit ? (
        <WarningBox>
          {`Correcting ${edit.order_id}. Reason: ${edit.reason.replace(/\.$/, '')}. A correction fee of ${formatMoney(status.hold_fee)} is debited when you send it. Photo, signature and documents are kept: upload only what changed.`}
        </WarningBox>
      ) : (
        <NoteLine warns line={`Correcting a mistake later costs ${formatMoney(status.hold_fee)}`}>
          Check every detail and file before you submit. If the application is put on hold because of a
          mistake, you pay {formatMoney(status.hold_fee)} to correct it.
        </NoteLine>
      )}
      {proofs.error && !proofs.data && (
        <Button kind="danger" busy={proofs.loading} onClick={proofs.reload}>
          The list of proofs did not load. Try again
        </Button>
      )}
      <NoteLine
        line={
          <>
            <span className="text-bad">*</span> means required
          </>
        }
      >
        Fields without a star (middle names, first names, guardian Aadhaar / PAN) can be left empty.
      </NoteLine>
      <Sections
        of={filling}
        correction={draft.tab === 'csf'}
        aoHelp={status.ao_help_url}
        sameAddress={sameAddress}
        onSameAddress={(same) => {
          // The new choice is handed to change directly, and the empty set of changes is enough to
          // copy the address at once. Turning the choice off leaves the copied text in the ra_
          // fields.
          setSameAddress(same);
          change({}, same);
        }}
      />
      <Card
        title={`${isMinor(form) ? 8 : 7}. Photo, signature and documents`}
        note="Upload them now, with the application: you do not have to do anything later. Photo and signature as JPG or PNG. Documents (Aadhaar, birth proof, guardian papers...) merged into one PDF, up to 8 MB."
      >
        <div className="grid grid-cols-1 gap-2">
          {TILES.map((tile) => (
            <UploadTile
              key={tile.name}
              tile={tile}
              file={files[tile.name]}
              stored={Boolean(edit?.has[tile.kept])}
              missing={Boolean(filling.errorOf(tile.name))}
              onBusy={(busy) => setPreparing((count) => count + (busy ? 1 : -1))}
              onChange={(file) => {
                // The tiles share one error line, so a change in one of them also clears the
                // message that another left.
                setUploadError('');
                // The files before are spread as well, or a new photo would drop the documents
                // already added.
                setDraft((before) => ({ ...before, files: { ...before.files, [tile.name]: file } }));
              }}
              onFail={(message) => {
                // A failure is told in two places: the line under the tiles remains until a file
                // changes, and the sheet brings it into view wherever the page is scrolled.
                setUploadError(message);
                // Preparing a file debits nothing, hence money is 'untouched'.
                setAlert({ money: 'untouched', message });
              }}
            />
          ))}
          <ErrorBox msg={uploadError} />
        </div>
      </Card>
      <Checkout
        draft={draft}
        status={status}
        payment={payment}
        missing={progress.missing}
        tried={tried}
        onTry={() => setTried(true)}
        waiting={preparing > 0}
      />
      {emptying && (
        <ConfirmDialog
          danger
          title="Empty this form?"
          action="Empty the form"
          leave="Keep it"
          onConfirm={onEmpty}
          onClose={() => setEmptying(false)}
        >
          All that was typed here and the files that were added will be gone.
        </ConfirmDialog>
      )}
      {alert && (
        <Sheet title="Please check" onClose={() => setAlert(undefined)}>
          <PaymentProblem still problem={alert} />
          <Button full className="mt-4" onClick={() => setAlert(undefined)}>
            OK
          </Button>
        </Sheet>
      )}
    </form>
  );
}
