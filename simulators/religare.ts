/*
 * Signs retailers in for e-PAN work and tracks acknowledgement numbers. A sign-in makes a random
 * token and notes whom it stands for, and the login page accepts that token later. The tokens are
 * in a map made with the simulator, so they are gone when it is made anew.
 */
import { randomBytes } from 'node:crypto';
import type { Simulator } from './company.ts';
import { safe, stand_in_page } from './html.ts';
import { is_tracked, pan_of } from './pan-numbers.ts';
import { json } from './visit.ts';

const refusal = (Message: string) => json({ StatusCode: 0, Message });

export const religare: Simulator = () => {
  /** Whom each token signs in. */
  const logins = new Map<string, string>();
  return {
    name: 'religare',
    label: 'Religare',
    serves: 'e-PAN',
    calls: { authenticate: 'sign-in', PancardStatus: 'tracking' },
    answer({ path, fields, choice }) {
      // This fixed token is needed for both calls and is not the one that a sign-in hands out.
      if (fields.Token !== 'demo') return refusal('Invalid token');
      if (path === 'authenticate') {
        if (choice === 'refused') return refusal('This retailer is blocked');
        const Token = randomBytes(16).toString('hex');
        logins.set(Token, `${fields.RetailerID} of ${fields.FirmName}`);
        return json({ StatusCode: 1, Message: 'Success', Data: { Token } });
      }
      const { PancardrefId: AckNo = '' } = fields;
      // An unknown path, a forced refusal and an untracked number all get the same reply.
      if (path !== 'PancardStatus' || choice === 'refused' || !is_tracked(AckNo))
        return refusal('No record found');
      return json({ StatusCode: 1, Message: 'PAN allotted', TxnId: `RD${AckNo}`, AckNo, PAN: pan_of(AckNo) });
    },
    page({ method, path, fields }) {
      if (path !== 'Login/Authenticate') return undefined;
      // Only a POST is looked up, so a token in a plain link is refused with 401 like an unknown
      // one.
      const retailer = method === 'POST' && logins.get(fields.authentication ?? '');
      if (retailer) return stand_in_page('e-PAN dashboard', `<p>Signed in as ${safe(retailer)}.</p>`);
      return { ...stand_in_page('e-PAN sign-in refused', '<p>This token is not valid.</p>'), status: 401 };
    },
    guide: [['acknowledgement … 91', 'is not found by tracking']],
  };
};
