/*
 * Loads the member's KYC status and shows the outcome or the form that fits it. News about KYC and
 * a failed or finished form all lead to the same reload, and a status that differs from the
 * session's makes the session refresh.
 */
import { useEffect, useState } from 'react';
import type { KycStatus } from '../../contract/kyc.ts';
import type { Profile } from '../../contract/profile.ts';
import { callApi } from '../frame/api.ts';
import { useAuth } from '../frame/session.tsx';
import { kycNews } from '../inbox/notifications.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { SuccessBox } from '../kit/MessageBox.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { KycForm } from './kyc/KycForm.tsx';
import { UnderReview, Verified } from './kyc/Outcomes.tsx';

export default function Kyc() {
  const { user, refresh } = useAuth();
  const status = useLoad(async () => {
    // The profile is optional: if it fails, `registered` is null and the form still opens. If the
    // status fails, the whole load fails.
    const [kyc, registered] = await Promise.all([
      callApi<KycStatus>('kyc', 'status', { _quiet: true }),
      callApi<Profile>('user', 'profile', { _quiet: true }).catch(() => null),
    ]);
    return { ...kyc, registered };
  });
  const { reload } = status;
  // What `watch` returns serves as the effect's cleanup.
  useEffect(() => kycNews.watch(reload), [reload]);
  const [told, setTold] = useState('');

  // The badge and the gates follow, whether he has just finished or the office has decided since he signed in.
  const [loaded, known] = [status.data?.kyc_status, user?.kyc_status];
  useEffect(() => {
    // Ends by itself: once the refreshed session holds the same status, the two are equal and
    // nothing more is asked.
    if (loaded && loaded !== known) void refresh();
  }, [loaded, known, refresh]);

  async function finish(words: string) {
    // Awaited first, so the words of success don't appear above the old form.
    await reload();
    setTold(words);
    window.scrollTo(0, 0);
  }

  return (
    <div className="grid max-w-[720px] grid-cols-1 gap-3">
      <SuccessBox msg={told} />
      {/* Once the form stands, it says itself what failed. */}
      <Loaded of={{ ...status, error: status.data ? '' : status.error }}>
        {({ kyc_status, by_code, registered }) => {
          if (kyc_status === 'Completed') return <Verified />;
          if (kyc_status === 'Submitted') return <UnderReview />;
          return (
            <KycForm
              again={kyc_status === 'Rejected'}
              byCode={by_code}
              registered={registered}
              onDone={finish}
              onFail={reload}
            />
          );
        }}
      </Loaded>
    </div>
  );
}
