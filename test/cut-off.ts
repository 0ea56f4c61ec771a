/*
 * Empties the service's list of reachable addresses for the length of the work, and restores it
 * even when that throws.
 */
import { local_config } from '../service/frame/config.ts';
import { refused_calls } from '../service/frame/http.ts';

/** Nobody outside answers while the work is done. */
export async function cut_off<T>(work: () => Promise<T>): Promise<T> {
  const { reach_only } = local_config();
  local_config().reach_only = [];
  try {
    return await work();
  } finally {
    local_config().reach_only = reach_only;
    refused_calls.length = 0;
  }
}
