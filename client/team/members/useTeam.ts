import { useState } from 'react';
import type { CreateOptions, TeamMember, TeamSummary } from '../../../contract/team.ts';
import { callApi } from '../../frame/api.ts';
import { useLoad } from '../../kit/useLoad.ts';

/** The screen shows its own waiting. */
export const callTeam = <Results>(action: string, fields: object = {}) =>
  callApi<Results>('team', action, { ...fields, _quiet: true });

/** As many as the service lists, unless it is asked for more. */
export const LISTED = 100;

/** A member through whom the list was opened. */
type Step = { id: number; name: string };

export type Team = ReturnType<typeof useTeam>;

/** The level of the team that is open, what is searched in it, and the figures above. */
export function useTeam() {
  const [path, setPath] = useState<Step[]>([]);
  const [searched, setSearched] = useState('');
  const parent_id = path.at(-1)?.id ?? 0;
  const summary = useLoad(() => callTeam<TeamSummary>('summary'));
  const list = useLoad(
    () => callTeam<TeamMember[]>('list', { search_input: searched, parent_id }),
    [searched, parent_id],
  );
  return {
    summary,
    list,
    path,
    searched,
    search: (text: string) => (text === searched ? void list.reload() : setSearched(text)),
    /** The name that found a member would hide all his users. */
    goTo(steps: Step[]) {
      setPath(steps);
      setSearched('');
    },
    reload() {
      void list.reload();
      void summary.reload();
    },
  };
}

export const useCreateOptions = () => useLoad(() => callTeam<CreateOptions>('create_options'));
