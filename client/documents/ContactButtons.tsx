/*
 * Draws the row of buttons for calling, chatting with or writing to the office. Each one appears
 * only when there is something to link to.
 */
import { type LucideIcon, Mail, MessageCircle, Phone } from 'lucide-react';
import type { ReactNode } from 'react';
import { buttonLook } from '../kit/Button.tsx';
import { callLink, whatsAppLink } from '../kit/contact-links.ts';

/**
 * Exported so that a link passed in as a child, like "Query" on the company page, looks the same
 * as the built-in buttons.
 */
export const contactLook = `${buttonLook({ kind: 'plain' })} flex-auto max-wide:gap-1.5 max-wide:px-2 wide:flex-none`;

export const ContactIcon = ({ icon: Icon }: { icon: LucideIcon }) => (
  <Icon aria-hidden className="size-4.5 shrink-0 text-brand" />
);

interface Props {
  phone?: string;
  whatsApp?: string;
  email?: string;
  /**
   * Further buttons, placed after the built-in ones.
   */
  children?: ReactNode;
}

/** The ways to the office that the site has. The row keeps its place until they are known. */
export function ContactButtons({ phone, whatsApp, email, children }: Props) {
  // The WhatsApp button depends on the link that comes back and not on the number, so a number
  // that yields no link gives no button.
  const chat = whatsAppLink(whatsApp);
  return (
    <div className="mt-3 flex min-h-11 flex-wrap gap-2">
      {phone && (
        <a href={callLink(phone)} className={contactLook}>
          <ContactIcon icon={Phone} /> Call
        </a>
      )}
      {chat && (
        <a href={chat} target="_blank" rel="noreferrer" className={contactLook}>
          <ContactIcon icon={MessageCircle} /> WhatsApp
        </a>
      )}
      {email && (
        <a href={`mailto:${email}`} className={contactLook}>
          <ContactIcon icon={Mail} /> Email
        </a>
      )}
      {children}
    </div>
  );
}
