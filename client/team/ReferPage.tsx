/*
 * Shows a member his referral link, how referring works and whom he has referred. The page asks
 * for the referrals and passes the outcome through KycFirst, which calls Referring with the answer
 * once there is one to show. Referring then fits its wording to whether the site pays a reward.
 */
import { Share2, Trophy, UserPlus, Wallet } from 'lucide-react';
import type { Referrals } from '../../contract/team.ts';
import { callApi } from '../frame/api.ts';
import { Card } from '../kit/Card.tsx';
import { formatMoney } from '../kit/format.ts';
import { KycFirst, orKyc } from '../kit/KycFirst.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { HowItWorks } from '../paying/HowItWorks.tsx';
import { Hero } from './Hero.tsx';
import { LinkCard } from './refer/LinkCard.tsx';
import { MyReferrals } from './refer/MyReferrals.tsx';

const TIP = 'There is no limit. Refer as many friends as you like.';
/**
 * Added to the general tip only where a reward is paid, as both lines speak of money.
 */
const REWARD_TIPS = [
  'The reward is paid only after the friend activates the account.',
  'You can see every credit in History under Wallet.',
];

/**
 * A failure is handed to orKyc, so that a member who is not yet verified can be told so by
 * KycFirst. It is defined outside the component because it needs nothing from it.
 */
const askReferrals = () => callApi<Referrals>('user', 'refer', { _quiet: true }).catch(orKyc);

export default function Refer() {
  return (
    <KycFirst of={useLoad(askReferrals)} text="You get your referral link once your identity is verified.">
      {(answer) => <Referring of={answer} />}
    </KycFirst>
  );
}

/**
 * The reward is either false or the formatted amount, so one value both decides and fills in the
 * wording. With a refer_rate of 0 the title, text, steps and tips leave money out, and the list of
 * referrals is told that nothing is paid.
 */
function Referring({ of }: { of: Referrals }) {
  // Not every site pays one.
  const reward = Number(of.refer_rate) > 0 && formatMoney(of.refer_rate);
  // "You earned" also stays when the rate is 0 but something was earned before: a rate of 0 with
  // 50 earned still shows three figures. With both at 0 there are two.
  return (
    <div className="grid grid-cols-1 gap-3">
      <Hero
        icon={Trophy}
        color="#be185d"
        title={reward ? 'Refer friends, earn money' : 'Refer friends'}
        counts={[
          ['Joined', of.total],
          ['Activated', of.active],
          ...(reward || Number(of.earned) > 0 ? [['You earned', formatMoney(of.earned)] as const] : []),
        ]}
      >
        {reward ? (
          <>
            You get <b className="font-semibold text-ink">{reward}</b> in your wallet for every friend who
            joins with your link and activates the account.
          </>
        ) : (
          'Invite your friends and grow your team.'
        )}
      </Hero>
      <div className="grid grid-cols-[repeat(auto-fit,minmax(min(100%,360px),1fr))] gap-3">
        <LinkCard of={of} />
        <Card title="How it works">
          <HowItWorks
            steps={[
              ['Share your link', 'Send it on WhatsApp, SMS or anywhere.', Share2],
              ['Friend registers', 'They sign up with your link and pay the activation fee.', UserPlus],
              ...(reward
                ? [
                    [
                      `${reward} in your wallet`,
                      'Credited automatically, once per friend, when their account is activated.',
                      Wallet,
                    ] as const,
                  ]
                : []),
            ]}
          />
          <ul className="mt-3 list-disc border-line border-t pt-3 pl-5 text-sm text-soft">
            {[TIP, ...(reward ? REWARD_TIPS : [])].map((tip) => (
              <li key={tip}>{tip}</li>
            ))}
          </ul>
        </Card>
      </div>
      <MyReferrals rows={of.referred} total={of.total} pays={Boolean(reward)} />
    </div>
  );
}
