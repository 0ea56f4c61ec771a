/*
 * The cards of the company page for support contacts, office and website. They share Detail, which
 * sets an icon beside a label and its text; the cards decide whether it is wrapped in a link.
 */
import { Clock, Globe, type LucideIcon, Mail, MapPin, Phone } from 'lucide-react';
import { Card } from '../../kit/Card.tsx';
import { callLink } from '../../kit/contact-links.ts';
import { IconTile } from '../../kit/Icon.tsx';
import { withoutScheme } from '../own-address.ts';

/**
 * Line breaks in the text are kept by whitespace-pre-line. Office relies on this: it joins ["Floor
 * 2", "Main Road"] with a newline to show two lines.
 */
function Detail({ icon, label, text }: { icon: LucideIcon; label: string; text: string }) {
  return (
    <span className="flex gap-3">
      <IconTile icon={icon} size={44} />
      <span className="min-w-0">
        <span className="block text-faint text-sm">{label}</span>
        <span className="selectable block whitespace-pre-line font-medium">{text}</span>
      </span>
    </span>
  );
}

/**
 * The note about missing numbers looks at the phones only, so it can stand above an e-mail
 * address. The numbers are keyed by position, as both may be the same.
 */
export function SupportNumbers({ phones, email }: { phones: string[]; email?: string }) {
  return (
    <Card title="Support numbers">
      <div className="grid grid-cols-1 gap-3">
        {phones.map((phone, at) => (
          <a key={at} href={callLink(phone)} className="hover:text-brand">
            <Detail icon={Phone} label="Call us" text={phone} />
          </a>
        ))}
        {!phones.length && <p className="text-soft">No support number is published yet.</p>}
        {email && (
          <a href={`mailto:${email}`} className="hover:text-brand">
            <Detail icon={Mail} label="Write to us" text={email} />
          </a>
        )}
      </div>
    </Card>
  );
}

/**
 * With neither timings nor address it returns null, so that no empty card is left on the page.
 */
export function Office({ timings, address }: { timings?: string; address: string[] }) {
  if (!timings && !address.length) return null;
  return (
    <Card className="grid grid-cols-1 gap-3">
      {timings && <Detail icon={Clock} label="Office timings" text={timings} />}
      {address.length > 0 && <Detail icon={MapPin} label="Office address" text={address.join('\n')} />}
    </Card>
  );
}

/**
 * The link keeps the full address, while the text shows what withoutScheme makes of it.
 */
export const Website = ({ url }: { url: string }) => (
  <Card>
    <a href={url} target="_blank" rel="noreferrer" className="block hover:text-brand">
      <Detail icon={Globe} label="Website" text={withoutScheme(url)} />
    </a>
  </Card>
);
