/*
 * Carries a file through choosing, previewing and saving, for imports that supply their own
 * `read`, `show` and `save`. `choose` runs `read` and keeps its result beside the file; the action
 * button copies that pair into `asked`, which opens the PIN sheet, and `confirm` passes it to
 * `save`. Both steps report through `progress`, which also drives the warning about leaving the
 * page.
 */
import { type ReactNode, useState } from 'react';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { FileField } from '../../kit/FileField.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { PinSheet } from '../../kit/PinSheet.tsx';
import { Spinner } from '../../kit/Spinner.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useUnsaved } from '../../kit/useUnsaved.ts';

/** Tells how far a long piece of work is. */
export type Progress = (words: string) => void;

/**
 * `Found` ties the callbacks together: whatever `read` resolves to is handed unchanged to `show`,
 * `worthSaving` and `save`.
 */
interface Props<Found> {
  title: string;
  help: ReactNode;
  accept: string;
  /** Finds out what the file would change, and changes nothing. */
  read: (file: File, progress: Progress) => Promise<Found>;
  show: (found: Found, file: string) => ReactNode;
  action: string;
  worthSaving: (found: Found) => boolean;
  /** Gives the sentence that says what was done. */
  save: (found: Found, t_pin: string, progress: Progress) => Promise<string>;
}

const Working = ({ words }: { words: string }) => (
  <p role="status" className="flex items-center gap-2 text-dense text-soft">
    <Spinner />
    {words}
  </p>
);

/** One kind of file: chosen, looked at, and saved with the PIN. */
export function ImportCard<Found>({
  title,
  help,
  accept,
  read,
  show,
  action,
  worthSaving,
  save,
}: Props<Found>) {
  // `found` is absent while the file is being read and after a failed read; the preview and its
  // buttons appear only once it is there.
  const [chosen, setChosen] = useState<{ file: File; found?: Found }>();
  const [asked, setAsked] = useState<typeof chosen>();
  // Empty means that no work is running, so each path out of a read or a save has to reset it.
  const [progress, setProgress] = useState('');
  const { err, busy, run } = useAction();
  useUnsaved(progress !== '');

  async function choose(file: File) {
    // Dropping the earlier result at once keeps the preview of one file from being saved while
    // another is being read.
    setChosen({ file });
    setProgress('Reading the sheet and comparing... this takes a few seconds, please wait.');
    // `finally` clears the words on failure too. The result is stored only on success, so after an
    // error the file's name stays without a preview.
    setChosen({ file, found: await read(file, setProgress).finally(() => setProgress('')) });
  }
  async function confirm(pin: string) {
    // Both `!` hold because `asked` is set only by the button that is drawn when `found` exists.
    const done = await save(asked!.found!, pin, setProgress).finally(() => setProgress(''));
    // Reached only when the save succeeded; after a failure the preview stays and can be saved
    // again. `asked` is left alone here, as the PIN sheet closes through `onClose`.
    setChosen(undefined);
    return done;
  }
  return (
    <Card title={title} note={help} aria-label={title}>
      <div className="grid grid-cols-1 gap-3">
        <FileField
          label={`File (${accept.replace(',', ' or ')})`}
          accept={accept}
          file={chosen?.file ?? null}
          disabled={busy}
          onChange={(file) => file && run(() => choose(file))}
        />
        {busy && <Working words={progress} />}
        <ErrorBox msg={err} />
        {chosen?.found && (
          <>
            <div className="text-dense">{show(chosen.found, chosen.file.name)}</div>
            <div className="flex flex-wrap gap-2">
              <Button disabled={!worthSaving(chosen.found)} onClick={() => setAsked(chosen)}>
                {action}
              </Button>
              <Button kind="quiet" onClick={() => setChosen(undefined)}>
                Cancel
              </Button>
            </div>
          </>
        )}
      </div>
      {asked && (
        <PinSheet
          title={action}
          question={`Save what ${asked.file.name} says?`}
          effect={progress && <Working words={progress} />}
          action={action}
          onConfirm={confirm}
          onClose={() => setAsked(undefined)}
        />
      )}
    </Card>
  );
}
