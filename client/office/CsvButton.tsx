/*
 * A button that builds a CSV text on demand, saves it under the given name and reports the result
 * in a toast.
 */
import { Download } from 'lucide-react';
import type { ReactNode } from 'react';
import { saveResultMessage, saveToDocuments } from '../frame/share.ts';
import { Button } from '../kit/Button.tsx';
import { messageOf } from '../kit/loads.ts';
import { toast } from '../kit/toast.ts';
import { useAction } from '../kit/useAction.ts';

interface Props {
  /** Of the file: "operators.csv". */
  name: string;
  /** What `csvText` wrote; it may ask the service first. */
  text: () => string | Promise<string>;
  disabled?: boolean;
  children?: ReactNode;
}

export function CsvButton({ name, text, disabled, children = 'CSV' }: Props) {
  const { busy, run } = useAction();
  async function save() {
    try {
      // The text is awaited inside the `try`, so a failure to build it is reported just like a
      // failure to save it.
      const file = new Blob([await text()], { type: 'text/csv;charset=utf-8' });
      const told = saveResultMessage(await saveToDocuments(file, name));
      // An empty message means that there is nothing to tell, and no toast appears.
      if (told) toast(told);
    } catch (failure) {
      toast(messageOf(failure), 'bad');
    }
  }
  return (
    <Button
      kind="plain"
      size="small"
      icon={Download}
      busy={busy}
      disabled={disabled}
      onClick={() => run(save)}
    >
      {children}
    </Button>
  );
}
