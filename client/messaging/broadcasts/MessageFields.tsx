/*
 * Holds the fields for what a broadcast says, and a preview of it as a toast. Both work from a
 * draft handed in: the fields send each edit up as a partial change, while the preview only reads.
 * The preview is drawn with the inbox's own toast face and colours, so a change to those shows
 * here too.
 */
import { characters, LONGEST } from '../../../contract/messages.ts';
import { accent } from '../../inbox/NotificationIcon.tsx';
import { notificationLook } from '../../inbox/notificationLook.ts';
import { ToastFace } from '../../inbox/ToastFace.tsx';
import { TextArea } from '../../kit/TextArea.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { LinkChoice } from '../LinkChoice.tsx';
import { fitted } from '../typing.ts';
import { OneChip } from './ChipRow.tsx';
import { type Draft, KINDS, TARGETS, type Writing } from './draft.ts';

/**
 * Title and message pass through fitted with their limits before they reach the draft. The label
 * counts with characters, which comes from the same contract as the limit it is set against.
 */
export const MessageFields = ({ draft, change }: Writing) => (
  <>
    <TextField
      label="Title"
      placeholder="e.g. Diwali offer: extra commission"
      value={draft.title}
      onChange={(title) => change({ title: fitted(title, LONGEST.title) })}
    />
    <TextArea
      label={`Message (${characters(draft.body)}/${LONGEST.body})`}
      value={draft.body}
      onChange={(body) => change({ body: fitted(body, LONGEST.body) })}
    />
    <OneChip label="Type" choices={KINDS} value={draft.kind} onChange={(kind) => change({ kind })} />
    <div className="grid grid-cols-1 items-start gap-4 wide:grid-cols-2">
      <LinkChoice
        targets={TARGETS}
        other={['Other link…', '/user/wallet  or  https://…']}
        link={draft.link}
        onChange={(link) => change({ link })}
      />
      <TextField
        label="Picture (optional, https)"
        inputMode="url"
        placeholder="https://"
        value={draft.image}
        onChange={(image) => change({ image: image.trim() })}
      />
    </div>
  </>
);

/**
 * Only the title, message, type and link take part; a picture or a change of audience leaves the
 * preview as it is.
 */
export function Preview({ title, body, kind, link }: Draft) {
  // The filler words keep an empty toast in shape and exist only here, so isWritten still sees an
  // empty title. The draft has no admin field, hence the fixed true, as for the icons in the list
  // of sent broadcasts.
  const message = { kind, title: title || 'Title', body: body || 'Your message', link: link.to, admin: true };
  return (
    <figure>
      <figcaption className="mb-1.5 font-medium text-dense text-soft">Preview</figcaption>
      <div
        style={accent(notificationLook(message).color)}
        className="relative flex items-start gap-3 overflow-hidden rounded-card border border-line p-3.5"
      >
        <ToastFace message={message} />
        <span aria-hidden className="absolute inset-x-0 bottom-0 h-[3px] bg-accent" />
      </div>
    </figure>
  );
}
