/*
 * Lists the downloads and lets an admin add or delete one. The list and the form are separate:
 * NewDownload keeps its own fields and action state, and reaches the list only through onAdded,
 * which is the list's reload. The names in EMPTY tie the form together, since the inputs, the
 * form's state and the values sent all use them.
 */
import { type FormEvent, useState } from 'react';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { ErrorBox, SuccessBox } from '../kit/MessageBox.tsx';
import { TextField } from '../kit/TextField.tsx';
import { useAction } from '../kit/useAction.ts';
import type { Column } from '../office/columns.tsx';
import { OfficeList } from '../office/OfficeList.tsx';
import { useList } from '../office/useList.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { ListTitle } from './ListTitle.tsx';
import { ONE_SITE } from './one-site.ts';

/**
 * Serves as the form's start value, as its reset after an addition and as the source of Download's
 * text fields.
 */
const EMPTY = { file_name: '', file_link: '', sys_type: '', remark: '' };

type Download = typeof EMPTY & { id: number };

/**
 * The const assertion keeps each name a literal type, which lets it index the form; a name that
 * EMPTY lacks would not compile.
 */
const FIELDS = [
  { name: 'file_name', label: 'Name', maxLength: 100 },
  { name: 'file_link', label: 'Link (https://)', placeholder: 'https://', inputMode: 'url' },
  { name: 'sys_type', label: 'For (Android / iOS / PC)', maxLength: 30 },
  { name: 'remark', label: 'Note', maxLength: 200 },
] as const;

const COLUMNS: Column<Download>[] = [
  { head: 'Name', key: 'file_name', phone: 'head' },
  { head: 'For', key: 'sys_type', phone: 'under' },
  { head: 'Note', key: 'remark', phone: 'under' },
  {
    head: 'Link',
    phone: 'end',
    // With noreferrer the opened page gets no window.opener either.
    cell: ({ file_link }) => (
      <a
        href={file_link}
        target="_blank"
        rel="noreferrer"
        className="reach font-medium text-brand hover:underline"
      >
        Open
      </a>
    ),
  },
];

/** The files and links that this site offers its members. */
export default function AdminDownloads() {
  const list = useList({ load: () => callAdmin<Download[]>('downloads_list', { _quiet: true }) });
  const remove = ({ id, file_name }: Download) =>
    list.ask({
      title: 'Delete download',
      question: 'Delete this download?',
      effect: file_name,
      action: 'Delete',
      danger: true,
      pin: false,
      run: () => callAdmin('download_delete', { id, _quiet: true }).then(() => 'Deleted.'),
    });
  return (
    <div className="grid max-w-4xl grid-cols-1 gap-4">
      <NewDownload onAdded={list.reload} />
      <OfficeList
        label="Current downloads"
        of={list}
        count={<ListTitle>Current downloads ({list.rows?.length})</ListTitle>}
        columns={COLUMNS}
        empty="Nothing added yet."
        actions={(row) => (
          <Button size="small" kind="danger" onClick={() => remove(row)}>
            Delete
          </Button>
        )}
      />
    </div>
  );
}

function NewDownload({ onAdded }: { onAdded: () => unknown }) {
  const [form, setForm] = useState(EMPTY);
  const { err, ok, busy, run } = useAction();
  function add(event: FormEvent) {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault();
    run(async () => {
      await callAdmin('download_add', { ...form, _quiet: true });
      // Cleared before the reload: if that rejects, the entry has already been accepted, and the
      // emptied form keeps Add disabled so that the same entry is not sent twice.
      setForm(EMPTY);
      // Waited for, so that a reload that returns a promise has ended before success is reported.
      await onAdded();
      return 'Added.';
    });
  }
  return (
    <Card title="Add a download for customers" note={ONE_SITE}>
      <form onSubmit={add} className="grid grid-cols-1 gap-4">
        <div className="grid grid-cols-1 gap-4 wide:grid-cols-2">
          {FIELDS.map(({ name, ...field }) => (
            <TextField
              key={name}
              {...field}
              value={form[name]}
              onChange={(text) => setForm({ ...form, [name]: text })}
            />
          ))}
        </div>
        <Button
          type="submit"
          className="wide:min-w-32 wide:justify-self-start"
          busy={busy}
          disabled={!form.file_name.trim() || !form.file_link.trim()}
        >
          Add
        </Button>
        <ErrorBox msg={err} />
        <SuccessBox msg={ok} />
      </form>
    </Card>
  );
}
