/*
 * Lets the admin choose who gets a broadcast and tells how many customers that makes. The choice
 * is held as an audience and one comma-joined string of values, which audience_values turns into a
 * list for the chips. The count is asked for under a key made of both parts, and the form passes
 * the answer in from outside because its send button depends on the same number.
 */
import { type AudienceCount, type AudienceOptions, audience_values } from '../../../contract/messages.ts';
import { Chip } from '../../kit/Chips.tsx';
import { personName } from '../../kit/people.ts';
import { TextArea } from '../../kit/TextArea.tsx';
import { type Answer, useAnswer } from '../../kit/useAnswer.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { ChipRow, OneChip } from './ChipRow.tsx';
import { AUDIENCES, type Draft, valueWords, type Writing } from './draft.ts';

/** How many would get it. A late count of an earlier choice is dropped, for the confirmation names this one. */
export const useAudienceCount = ({ audience, audience_val }: Draft) =>
  useAnswer(
    audience === 'all' || audience_val.trim() ? `${audience}:${audience_val}` : '',
    () => callAdmin<AudienceCount>('notif_audience', { audience, audience_val, _quiet: true }),
    350,
  );

/**
 * Data goes before busy: a count that is still held keeps its words while a newer one is fetched,
 * and 'Counting…' shows only when there is none.
 */
function countWords({ data, busy }: Answer<AudienceCount>): string {
  if (!data) return busy ? 'Counting…' : 'Choose who should get it';
  // A customer whose name comes out empty is shown by username. With a count of 40 and such a
  // sample of KAV1001, the line reads "40 customer(s) will get it · e.g. KAV1001"; an empty sample
  // drops the part after the count.
  const names = data.sample.map(({ owner_name, username }) => personName(owner_name) || username).join(', ');
  return `${data.count} customer(s) will get it${names && ` · e.g. ${names}`}`;
}

type Props = Writing & { options: AudienceOptions | null; counted: Answer<AudienceCount> };

export function AudienceFields({ draft: { audience, audience_val }, change, options, counted }: Props) {
  const chosen = audience_values(audience, audience_val);
  // Values keep the order of picking: with A and B chosen, a click on A leaves B, and another
  // click gives B, A.
  const toggled = (value: string) =>
    chosen.includes(value) ? chosen.filter((one) => one !== value) : [...chosen, value];
  // Changing the audience clears its values in the same change, since a plan's name means nothing
  // as a state. While the options are still null, the chips come from the chosen values alone, and
  // the Set keeps a value that is both offered and chosen from appearing twice.
  return (
    <div className="grid grid-cols-1 gap-3">
      <OneChip
        label="Send to"
        choices={AUDIENCES}
        value={audience}
        onChange={(next) => change({ audience: next, audience_val: '' })}
      />
      {audience === 'users' && (
        <TextArea
          label="User names (comma or space separated, up to 300)"
          placeholder="KAV1001, KAV1002"
          className="[&>textarea]:max-h-48"
          value={audience_val}
          onChange={(names) => change({ audience_val: names })}
        />
      )}
      {audience !== 'all' && audience !== 'users' && (
        <ChipRow label="Choose one or more">
          {/* A broadcast that is used again may name what is no longer offered. */}
          {[...new Set([...(options?.[audience] ?? []), ...chosen])].map((value) => (
            <Chip
              key={value}
              selected={chosen.includes(value)}
              onClick={() => change({ audience_val: toggled(value).join(',') })}
            >
              {valueWords(audience, value)}
            </Chip>
          ))}
        </ChipRow>
      )}
      <p
        aria-live="polite"
        className={`min-h-10 text-dense ${counted.error ? 'font-semibold text-bad' : 'text-soft'}`}
      >
        {counted.error || countWords(counted)}
      </p>
    </div>
  );
}
