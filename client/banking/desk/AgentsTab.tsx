/*
 * Shows the agents as cards, narrowed by a stage chip and a search text that must both match. The
 * rows belong to the parent: this tab filters what it was given and hands `reload` to `useDeeds`,
 * which the refresh button and the KYC checks go through. Its shared `busy` disables the check
 * buttons while a deed runs.
 */
import { RotateCw } from 'lucide-react';
import { useState } from 'react';
import { type AgentStage, MOST_KYC_CHECKS } from '../../../contract/banking.ts';
import { Button } from '../../kit/Button.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { DeedsShown, useDeeds } from '../../office/useDeeds.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';
import { AgentCard } from './AgentCard.tsx';
import { type Agent, countAt, countWaiting, STAGES } from './stages.ts';

const SEARCH = 'Search name, user id, mobile, Pay2New id';

/**
 * Matches when one of the four fields contains the text, ignoring case and the spaces around it: "
 * KAV20 " finds the username kav2001. The `?.` lets a field without a value count as no match
 * instead of throwing.
 */
const mentions = ({ username, owner_name, mobile_no, outlet_id }: Agent, text: string) =>
  [username, owner_name, mobile_no, outlet_id].some((value) =>
    value?.toLowerCase().includes(text.trim().toLowerCase()),
  );

export function AgentsTab({ agents, reload }: { agents: readonly Agent[]; reload: () => Promise<unknown> }) {
  // Undefined stands for all stages. Pressing the selected chip again goes back to it.
  const [stage, setStage] = useState<AgentStage>();
  const [text, setText] = useState('');
  const deeds = useDeeds(reload);
  // The number on the button is capped at MOST_KYC_CHECKS, so it does not promise more checks than
  // that when more agents are waiting. At 0 the button is disabled.
  const waiting = Math.min(countWaiting(agents), MOST_KYC_CHECKS);
  // The explanation under the chips appears only while a stage is selected.
  const chosen = stage && STAGES[stage];
  // Serves both the button on one card and the button for the waiting agents. Going through
  // `deeds.act` gives them the same busy state and the same place for the outcome.
  const check = (username: string) =>
    deeds.act(async () => {
      const { message } = await callAdmin<{ message: string }>('upiatm_kyc_check', { username });
      // An answer of several lines is put on one: "A" and "B" on two lines become "A · B". An
      // empty message is replaced by "Checked.", so that the press still has a visible result.
      return message.replaceAll('\n', ' · ') || 'Checked.';
    });
  return (
    <div className="grid grid-cols-1 gap-2 wide:gap-3 wide:[&>.scroll-strip]:flex-wrap">
      <Chips label="Stage">
        {(Object.keys(STAGES) as AgentStage[]).map((key) => (
          <Chip
            key={key}
            count={countAt(agents, key)}
            selected={key === stage}
            onClick={() => setStage(key === stage ? undefined : key)}
          >
            {STAGES[key].title}
          </Chip>
        ))}
      </Chips>
      {chosen && (
        <p className="text-dense text-soft">
          <b className="font-semibold text-ink">{chosen.title}:</b> {chosen.what} What to do: {chosen.todo}
        </p>
      )}
      <div className="flex flex-wrap items-center gap-2">
        <div className="min-w-60 flex-1">
          <SearchField placeholder={SEARCH} value={text} onChange={setText} />
        </div>
        <Button kind="plain" size="small" icon={RotateCw} onClick={() => deeds.act(() => '')}>
          Refresh
        </Button>
        <Button kind="plain" size="small" disabled={deeds.busy || waiting === 0} onClick={() => check('')}>
          Check waiting now ({waiting})
        </Button>
      </div>
      <OfficeList
        label="Agents"
        rows={agents.filter((agent) => (!stage || agent.stage === stage) && mentions(agent, text))}
        keyOf={({ user_id }) => user_id}
        count={false}
        empty={`Nobody here${stage ? ' at this stage' : ''}.`}
        draw={(rows) => (
          <div className="grid grid-cols-[repeat(auto-fill,minmax(min(100%,400px),1fr))] gap-3">
            {rows.map((agent) => (
              <AgentCard
                key={agent.user_id}
                agent={agent}
                busy={deeds.busy}
                onCheck={() => check(agent.username)}
              />
            ))}
          </div>
        )}
      />
      <p className="text-faint text-sm">
        Pay2New approval is checked by itself every few minutes. Use the buttons to check straight away.
      </p>
      <DeedsShown of={deeds} />
    </div>
  );
}
