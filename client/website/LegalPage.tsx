/*
 * Renders the terms, privacy and refund texts through one layout, with a list of headings beside
 * the article. LegalPage picks the policy by its key and PolicyText draws it, following the
 * section being read to mark it in the list. With inForm the same text can stand inside a
 * registration form, and the breadcrumb and the contact links are then left out.
 */
import { FileText, ShieldCheck, Wallet } from 'lucide-react';
import { Link } from 'react-router';
import { buttonLook } from '../kit/Button.tsx';
import { OnThisPage } from './legal/OnThisPage.tsx';
import { type Policy, sectionSlug } from './legal/policy.ts';
import { privacy } from './legal/privacy.ts';
import { refund } from './legal/refund.ts';
import { terms } from './legal/terms.ts';
import { useActiveSection } from './legal/useActiveSection.ts';
import { PageHero } from './PageHero.tsx';
import { useReveal } from './useReveal.ts';
import './public.css';

/**
 * One value for all the policies: changing it changes the line on each of them.
 */
const UPDATED = 'April 2024';

/**
 * The keys are the allowed values of the page prop, so a policy added here is accepted there as
 * well.
 */
const legalTexts = { terms, privacy, refund };
/**
 * A policy names its icon by one of these keys, which keeps the text modules free of components.
 */
const ICONS = { file: FileText, shield: ShieldCheck, wallet: Wallet };

interface Props {
  page: keyof typeof legalTexts;
  /** Above the button by which a new member agrees to it: a link away would lose what he has typed. */
  inForm?: boolean;
}

/** One of our policies. */
export default function LegalPage({ page, inForm = false }: Props) {
  // The key makes React mount PolicyText anew when another policy is chosen. Without it the reveal
  // and the active section would carry on from the previous text.
  return <PolicyText key={page} policy={legalTexts[page]} inForm={inForm} />;
}

function PolicyText({ policy, inForm }: { policy: Policy; inForm: boolean }) {
  const { title, crumb, icon, sub, sections } = policy;
  // The first string of a section is its heading and the rest are paragraphs. Headings serve as
  // keys and, through sectionSlug, as element ids, so they must differ within a policy.
  const headings = sections.map(([heading]) => heading);
  // The ids looked for here and those set on the sections must come from the same sectionSlug, or
  // no section would be found. The numbers in front of the headings come from the position alone:
  // index 0 shows as 01 and index 9 as 10, so reordering sections renumbers them.
  const active = useActiveSection(headings.map(sectionSlug));
  const root = useReveal();
  return (
    <div ref={root} className="grid gap-6">
      <PageHero {...(!inForm && { crumb })} icon={ICONS[icon]} eyebrow="Policy" title={title} sub={sub} />
      <div className="grid grid-cols-1 gap-6 split:grid-cols-[260px_1fr] split:gap-10">
        <OnThisPage headings={headings} active={active}>
          {!inForm && (
            <p className="mt-3 px-4 text-dense text-soft">
              Need help?{' '}
              <Link to="/contact" className="reach font-semibold text-brand hover:underline">
                Contact us
              </Link>
            </p>
          )}
        </OnThisPage>
        <article className="selectable min-w-0 max-w-180">
          <p className="lp-rv text-dense text-faint">Last updated: {UPDATED}</p>
          {sections.map(([heading, ...paragraphs], at) => (
            <section key={heading} id={sectionSlug(heading)} className="lp-rv scroll-mt-20 pt-7">
              <h2 className="flex items-baseline gap-3 font-semibold text-xl">
                <span className="text-base text-brand tabular-nums">{String(at + 1).padStart(2, '0')}</span>
                {heading}
              </h2>
              {paragraphs.map((paragraph) => (
                <p key={paragraph} className="mt-3 text-pretty text-lg text-soft">
                  {paragraph}
                </p>
              ))}
            </section>
          ))}
          {!inForm && (
            <section className="lp-rv mt-10 rounded-card bg-brand-tint p-5">
              <h2 className="font-semibold text-lg">Questions about this page?</h2>
              <p className="mt-1 mb-4 text-soft">We are happy to explain anything in simple words.</p>
              <Link to="/contact" className={buttonLook()}>
                Contact us
              </Link>
            </section>
          )}
        </article>
      </div>
    </div>
  );
}
