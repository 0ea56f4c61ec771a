/*
 * Renders the small parts of the docs' text: names within a sentence, blocks to copy, remarks with
 * an icon, and lists of fields. They keep no state of their own and show what their props hold.
 * FieldList takes a field apart by position and uses its name as the key, so names within one list
 * must differ.
 */
import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { CopyButton } from '../../kit/CopyButton.tsx';
import type { Field } from './catalogue.ts';

/** A name within a sentence. */
export const Code = ({ children }: { children: ReactNode }) => (
  <code className="wrap-anywhere rounded bg-sunk px-1 py-0.5 text-[0.9em] text-ink">{children}</code>
);

/**
 * The button stands before the text because a float only pushes aside what follows it. What is
 * shown and what is copied are the same string.
 */
export const CodeBlock = ({ text }: { text: string }) => (
  <div className="min-w-0 rounded-field bg-sunk">
    <span className="float-right">
      <CopyButton text={text} label="Copy" />
    </span>
    <pre className="wrap-anywhere whitespace-pre-wrap p-3 text-xs wide:text-sm">{text}</pre>
  </div>
);

export const Remark = ({ icon: Icon, children }: { icon: LucideIcon; children: ReactNode }) => (
  <p className="flex gap-2.5 text-dense text-soft">
    <Icon aria-hidden className="mt-0.5 size-4 shrink-0 text-brand" />
    <span className="min-w-0 [&>b]:font-semibold [&>b]:text-ink">{children}</span>
  </p>
);

/** Names with what they mean. `usual` stands beside those without a tag of their own. */
export const FieldList = ({ fields, usual }: { fields: readonly Field[]; usual?: string }) => (
  <dl className="divide-y divide-line text-dense">
    {fields.map(([name, hint, tag = usual]) => (
      <div key={name} className="grid grid-cols-1 gap-x-4 gap-y-0.5 py-2 wide:grid-cols-[18rem_1fr]">
        <dt className="flex flex-wrap items-baseline justify-between gap-x-3">
          <code className="font-semibold">{name}</code>
          {tag && <span className="text-faint text-sm">{tag}</span>}
        </dt>
        <dd className="wrap-anywhere text-soft">{hint}</dd>
      </div>
    ))}
  </dl>
);
