/*
 * Shows a stored photo or signature and lets it be replaced in two steps. A chosen file is shrunk
 * and previewed first; only the confirmed save sends it, reads it back and compares the two. The
 * card keeps the unsaved and the just-saved picture beside the loaded one, and shows the first of
 * them that exists.
 */
import { useRef, useState } from 'react';
import type { DeskApplication } from '../../../../contract/pan-offline.ts';
import { Button } from '../../../kit/Button.tsx';
import { ErrorBox } from '../../../kit/MessageBox.tsx';
import { Spinner } from '../../../kit/Spinner.tsx';
import { useAction } from '../../../kit/useAction.ts';
import { useLoad } from '../../../kit/useLoad.ts';
import type { Deeds } from '../../../office/useDeeds.tsx';
import { contentOf } from '../data-address.ts';
import type { Viewed } from '../FileViewer.tsx';
import { PICTURE_TYPES, shrinkPicture } from '../picShrink.ts';
import { callAbout, fetchFile } from './calls.ts';

interface Props {
  row: DeskApplication;
  which: 'photo' | 'signature';
  name: string;
  deeds: Deeds;
  mayReplace: boolean;
  onView: (viewed: Viewed) => void;
}

/** The stored picture, or the one that is about to replace it. */
export function PictureCard({ row, which, name, deeds, mayReplace, onView }: Props) {
  const stored = useLoad(() => fetchFile(row, which));
  // While this is set, Save and Cancel take the place of the upload button.
  const [chosen, setChosen] = useState('');
  const [saved, setSaved] = useState('');
  const reading = useAction();
  const chooser = useRef<HTMLInputElement>(null);
  // The saved picture must come before the loaded one, because a save does not reload stored,
  // which would still show the old picture.
  const shown = chosen || saved || stored.data?.file;

  const save = () =>
    deeds.ask({
      title: `Save ${which}`,
      question: `Replace the ${which} of ${row.name}?`,
      effect: 'The old one is kept, and the application has to be processed again.',
      action: `Save ${which}`,
      // A throw leaves chosen untouched, so the new picture stays on view and can be saved again.
      async run({ t_pin }) {
        await callAbout('paam_doc_put', row, { which, picture: chosen, t_pin });
        // Compares only what follows the comma, without white space, so a different prefix or line
        // breaks in the returned address do not count as a difference.
        if (contentOf((await fetchFile(row, which)).file) !== contentOf(chosen))
          throw new Error('The server still has the old picture. Try again.');
        // Set only after the comparison has passed; clearing chosen then brings back the normal
        // buttons.
        setSaved(chosen);
        setChosen('');
        return 'Saved. Now press Process.';
      },
    });

  return (
    <div className="grid grid-cols-1 gap-2 text-center text-sm text-soft">
      <button
        type="button"
        disabled={!shown}
        onClick={() => onView({ title: name, file: shown! })}
        className="flex h-36 items-center justify-center rounded-field bg-sunk p-1.5"
      >
        {shown ? (
          <img src={shown} alt={`View ${which}`} className="max-h-full max-w-full rounded-small" />
        ) : stored.loading ? (
          <Spinner />
        ) : (
          stored.error
        )}
      </button>
      <p>{chosen ? `New ${which} (not saved yet)` : name}</p>
      {chosen ? (
        <>
          <Button size="small" onClick={save}>
            Save {which}
          </Button>
          <Button size="small" kind="quiet" onClick={() => setChosen('')}>
            Cancel
          </Button>
        </>
      ) : (
        mayReplace && (
          <Button size="small" kind="plain" busy={reading.busy} onClick={() => chooser.current?.click()}>
            Upload {which}
          </Button>
        )
      )}
      <input
        hidden
        ref={chooser}
        type="file"
        name={which}
        accept={PICTURE_TYPES.join()}
        onChange={({ target }) => {
          const file = target.files?.[0];
          // Preparing runs under its own action, so its error appears below this card and not
          // through deeds.
          if (file) void reading.run(async () => setChosen(await shrinkPicture(file)));
          // Lets the same file be chosen again after a cancel or an error.
          target.value = '';
        }}
      />
      <ErrorBox msg={reading.err && `Not saved: ${reading.err}`} />
    </div>
  );
}
