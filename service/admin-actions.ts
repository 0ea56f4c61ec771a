import { audit_log, staff_me } from './console/audit.ts';
import type { Actions } from './frame/endpoint.ts';

/** Every action of the console and the room that answers it. */
export const admin_actions: Actions = {
  audit_log,
  staff_me,
};
