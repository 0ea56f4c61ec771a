import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

export function usePlanNames() {
  const { data, error } = useLoad(
    () => callAdmin<{ name: string }[]>('plans', { _quiet: true }),
    [],
    'plans',
  );
  const names = (data ?? []).map(({ name }) => name);
  /** A plan that is not there any more stays in view until another one is chosen. */
  const including = (chosen: string) => [...new Set([...names, chosen])].filter(Boolean);
  return { names, including, error };
}
