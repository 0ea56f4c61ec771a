/*
 * Puts the whole guide for programmers on one page, from the first steps to the advice before
 * going live. The page settles two things at the top, whether the reader is a partner and which
 * address the API has, and hands them down to the sections that need them. A partner's address is
 * asked from the server; another reader gets one built from the site he is on.
 */
import { BookOpen, Globe } from 'lucide-react';
import { Link, useLocation } from 'react-router';
import { type ApiInfo, may_use_api } from '../../contract/partners.ts';
import { callApi } from '../frame/api.ts';
import { PRODUCT } from '../frame/product.ts';
import { useAuth } from '../frame/session.tsx';
import { buttonLook } from '../kit/Button.tsx';
import { CopyButton } from '../kit/CopyButton.tsx';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { AnswerKinds, ErrorCodes } from './docs/Answers.tsx';
import { BeforeGoingLive, FirstSteps, Rules } from './docs/Basics.tsx';
import { CallbackGuide } from './docs/CallbackGuide.tsx';
import { Endpoints } from './docs/Endpoints.tsx';

/** The partners' API for whoever wants to program against it, signed in or not. */
export default function ApiDocs() {
  const { user } = useAuth();
  const partner = user !== null && may_use_api(user);
  // A reader who is no partner gets null without a call to the server. The load depends on
  // partner, because the same page may be open while that answer changes.
  const info = useLoad(
    async () => (partner ? callApi<ApiInfo | null>('account', 'api_info', { _quiet: true }) : null),
    [partner],
  );
  // Only a partner waits: otherwise he would first see, and could copy, the fallback address
  // before his own arrives.
  if (partner && info.loading) return <LoadingBlock />;
  // `||` rather than `??`, so an empty endpoint falls back too, as does missing data. `location`
  // is the browser's own object here, not the router's, and its origin has no slash at the end.
  const address = info.data?.endpoint || `${location.origin}/portal_api/partner.php`;
  return (
    <div className="selectable mx-auto grid max-w-4xl grid-cols-1 gap-4">
      <Hero address={address} partner={partner} />
      <FirstSteps address={address} />
      <Rules />
      <AnswerKinds />
      <Endpoints address={address} />
      <CallbackGuide />
      <ErrorCodes />
      <BeforeGoingLive />
    </div>
  );
}

/**
 * The address is shown and copied from the same value. partner only chooses the links: his own
 * access page, or contact and login.
 */
function Hero({ address, partner }: { address: string; partner: boolean }) {
  // The members' frame has the page's first heading itself.
  const Heading = useLocation().pathname.startsWith('/user') ? 'h2' : 'h1';
  return (
    <header className="grid grid-cols-1 gap-4 rounded-sheet bg-brand-tint p-5 wide:p-8">
      <div className="flex items-center gap-3">
        <span className="grid size-11 shrink-0 place-items-center rounded-field bg-brand text-on-brand">
          <BookOpen aria-hidden className="size-6" />
        </span>
        <Heading className="font-semibold text-2xl wide:text-3xl">{PRODUCT} Partner API</Heading>
      </div>
      <p className="max-w-160 text-lg text-soft">
        Recharge, NSDL PAN, Find PAN, UTI PSA and tokens from your own website or app. One address, one key,
        simple JSON answers.
      </p>
      <p className="flex items-center gap-2.5 rounded-field bg-card py-1 pl-3.5">
        <Globe aria-hidden className="size-5 shrink-0 text-brand" />
        <code className="wrap-anywhere min-w-0 flex-1 text-dense">{address}</code>
        <CopyButton text={address} label="Copy" />
      </p>
      <div className="flex flex-wrap gap-2">
        {partner ? (
          <Link to="/user/api-access" className={buttonLook()}>
            My API key and IPs
          </Link>
        ) : (
          <>
            <Link to="/contact" className={buttonLook()}>
              Ask for API access
            </Link>
            <Link to="/login" className={buttonLook({ kind: 'plain' })}>
              Partner login
            </Link>
          </>
        )}
      </div>
    </header>
  );
}
