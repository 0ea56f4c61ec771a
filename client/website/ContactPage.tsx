/*
 * Puts together the public contact page: a hero, the contact cards with the message form, a few
 * common questions and a closing invitation with its own line in place of the usual one. The page
 * reads the contact details only for the support hours, as ContactBlock fetches its own.
 */
import { Headset } from 'lucide-react';
import { CallToAction } from './CallToAction.tsx';
import { ContactBlock } from './ContactBlock.tsx';
import { Heading } from './Heading.tsx';
import { PageHero } from './PageHero.tsx';
import { CONTACT_QUESTIONS } from './page-content.ts';
import { Questions } from './Questions.tsx';
import { usePublicContact } from './usePublicContact.ts';
import { useReveal } from './useReveal.ts';
import './landing.css';

export default function ContactPage() {
  const root = useReveal();
  // Where no timings are known, the line under the questions is left out, whereas the card in
  // ContactBlock then shows its fallback text. The two can therefore differ.
  const { timings } = usePublicContact();
  return (
    <div ref={root}>
      <PageHero
        crumb="Contact"
        eyebrow="Contact us"
        icon={Headset}
        title={
          <>
            We are here to <span className="text-brand">help you, every day</span>
          </>
        }
        sub="Call, chat or write to us. Pick whatever is easiest for you."
      />
      <div className="mt-6">
        <ContactBlock />
      </div>
      <section className="lp-section">
        <Heading centred eyebrow="Quick answers" title="Before you" end="write to us" />
        <Questions of={CONTACT_QUESTIONS} />
        {timings && (
          <p className="text-center text-soft">
            Support hours: <b className="font-semibold text-ink">{timings}</b>
          </p>
        )}
      </section>
      <div className="lp-section">
        <CallToAction line="New here? Create your free account in a minute and see everything inside." />
      </div>
    </div>
  );
}
