import { useSearchParams } from 'react-router';
import { leaveFor } from '../leave.ts';

/** Takes the shop to UTI's page for an application. Who presses Back there finds it in the history, and no empty form. */
export function useUtiPages() {
  const [query, setQuery] = useSearchParams();
  function toHistory() {
    // Whoever looks through all his histories stands in the right one.
    if (!query.has('tab')) setQuery({ tab: 'history' }, { replace: true });
  }
  return (action: string, id: number, title = 'Opening the UTI page') =>
    leaveFor(title, 'utipan', action, { id }, toHistory);
}
