/*
 * Shows the ways to reach the business beside a form that composes a message. Both halves read
 * usePublicContact for themselves, so ContactBlock passes nothing down and can be placed on any
 * page. The form does not post to a server from here: it turns the typed fields into an address
 * that opens WhatsApp or the email app, where the visitor finishes the job. Whether contact.wa is
 * set decides that route, and the form's introduction follows the same test.
 */
import { Clock, type LucideIcon, Mail, MapPin, MessageCircle, Phone, SendHorizontal } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { leaveForPaymentPage } from '../frame/payment-page.ts';
import { Button } from '../kit/Button.tsx';
import { callLink, phoneText } from '../kit/contact-links.ts';
import { IconTile } from '../kit/Icon.tsx';
import { typedMobile } from '../kit/mobile-number.ts';
import { Skeleton } from '../kit/Skeleton.tsx';
import { TextArea } from '../kit/TextArea.tsx';
import { TextField } from '../kit/TextField.tsx';
import { canSend, messageAddress } from './message.ts';
import { usePublicContact } from './usePublicContact.ts';

export const ContactBlock = () => (
  <div className="grid grid-cols-1 gap-4 side:grid-cols-[1fr_1.25fr]">
    <ContactCards />
    <MessageForm />
  </div>
);

function ContactCards() {
  // While the details are awaited, four placeholders hold the room of the cards to come. After
  // that a card appears only for a detail that exists. Support hours need no detail, since they
  // have a fallback text, so that card stands there from the start.
  const { mobile1, mobile2, email, address, timings, wa, awaited } = usePublicContact();
  return (
    <div className="lp-rv grid grid-cols-1 content-start gap-3">
      {awaited &&
        ['Call us', 'WhatsApp', 'Email us', 'Visit us'].map((card) => (
          <Skeleton key={card} className="h-20" />
        ))}
      {mobile1 && (
        <ContactCard icon={Phone} color="#157347" title="Call us" href={callLink(mobile1)}>
          {phoneText(mobile1)}
          {mobile2 && ` / ${phoneText(mobile2)}`}
        </ContactCard>
      )}
      {wa && (
        <ContactCard icon={MessageCircle} color="#0f766e" title="WhatsApp" href={wa}>
          Chat on {phoneText(mobile1 ?? '')}
        </ContactCard>
      )}
      {email && (
        <ContactCard icon={Mail} color="#4338ca" title="Email us" href={`mailto:${email}`}>
          {email}
        </ContactCard>
      )}
      {address && (
        <ContactCard icon={MapPin} color="#be185d" title="Visit us">
          {address}
        </ContactCard>
      )}
      <ContactCard icon={Clock} color="#a64b06" title="Support hours">
        {timings || '24/7 support on the app'}
      </ContactCard>
    </div>
  );
}

interface CardProps {
  icon: LucideIcon;
  color: string;
  title: string;
  /**
   * Without it the card is plain text, as for the address and the support hours.
   */
  href?: string;
  children: ReactNode;
}

function ContactCard({ icon, color, title, href, children }: CardProps) {
  // Shared by both forms of the card, so that they look alike; only the link adds the hover
  // effect.
  const look = 'flex items-center gap-3.5 rounded-card bg-card p-4 shadow-card';
  const content = (
    <>
      <IconTile icon={icon} color={color} size={44} />
      <span className="min-w-0">
        <b className="block font-semibold">{title}</b>
        <span className="wrap-anywhere selectable block text-soft">{children}</span>
      </span>
    </>
  );
  // An anchor without a destination would look clickable and do nothing, so such a card becomes a
  // div.
  if (!href) return <div className={look}>{content}</div>;
  // Only web addresses get a new tab. A mailto link, for example, does not start with "http" and
  // so opens without leaving an empty tab behind.
  return (
    <a
      href={href}
      {...(href.startsWith('http') && { target: '_blank' })}
      rel="noreferrer"
      className={`${look} transition hover:shadow-lift`}
    >
      {content}
    </a>
  );
}

function MessageForm() {
  const contact = usePublicContact();
  // Starts with empty strings and not undefined, so that the inputs are controlled from the first
  // render.
  const [message, setMessage] = useState({ name: '', mobile: '', text: '' });
  // Called with a field, it returns the change handler for that field. The handler copies the
  // message of the current render, so two fields set in one event would keep only the second
  // change.
  const set = (field: keyof typeof message) => (value: string) => setMessage({ ...message, [field]: value });
  const send = () => {
    // Takes the same message and contact as canSend, which keeps the button disabled until they
    // will do.
    const address = messageAddress(message, contact);
    // The test must agree with the wording of the form, which promises WhatsApp when wa is set and
    // the email app otherwise.
    if (contact.wa) void leaveForPaymentPage(address, 'Opening WhatsApp');
    else location.assign(address);
  };
  return (
    <form
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page, and the typed
        // message would be lost.
        event.preventDefault();
        send();
      }}
      className="lp-rv grid content-start gap-4 rounded-card bg-card p-4 shadow-card wide:p-6"
    >
      <div>
        <h3 className="font-semibold text-xl">Send us a message</h3>
        <p className="mt-0.5 text-soft">
          Tell us what you need. Your message opens in {contact.wa ? 'WhatsApp' : 'your email app'} and our
          team replies as soon as possible.
        </p>
      </div>
      <div className="grid grid-cols-1 gap-4 wide:grid-cols-2">
        <TextField label="Your name" placeholder="Full name" value={message.name} onChange={set('name')} />
        <TextField
          label="Mobile number (optional)"
          placeholder="10 digit mobile"
          inputMode="numeric"
          value={message.mobile}
          onChange={(typed) => set('mobile')(typedMobile(typed, message.mobile))}
        />
      </div>
      <TextArea
        label="Message"
        placeholder="How can we help?"
        rows={4}
        value={message.text}
        onChange={set('text')}
      />
      <Button
        type="submit"
        size="large"
        icon={SendHorizontal}
        disabled={!canSend(message, contact)}
        className="wide:justify-self-start"
      >
        Send message
      </Button>
    </form>
  );
}
