import { ApiException } from '../frame/answer.ts';
import { type Actions, endpoint, gated, type Handler } from '../frame/endpoint.ts';
import { auth_user } from '../frame/session.ts';
import { staff_gate } from '../frame/staff.ts';

/** The console's one endpoint, for the main administrator and, within their rights, his staff. */
export const admin_endpoint = (actions: Actions): Handler =>
  gated(endpoint(actions, { reports: true }), async (dispatch) => {
    const account = await auth_user({ kyc: false });
    if (account.usertype === 'staff') return (await staff_gate(account)) ?? dispatch();
    if (account.usertype !== 'mainadmin')
      throw new ApiException('Only the administrator can use this panel.', 'FORBIDDEN', 403);
    return dispatch();
  });
