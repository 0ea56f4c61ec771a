/*
 * Draws the footer shared by the public pages: brand text and social icons, page links, service
 * buttons, legal links and contact details. The contact data comes from a hook and the social
 * links and Android switch from the client settings, and an entry with an empty value is left out
 * together with its markup. Page links go through the router, while a service button calls the
 * goTo handed in by the parent, so closing the drawer and scrolling remain the parent's work.
 */
import { Mail, MessageCircle, Smartphone } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { PRODUCT } from '../frame/product.ts';
import { ANDROID_APP, clientSettings } from '../frame/settings.ts';
import { callLink, phoneText } from '../kit/contact-links.ts';
import { BrandPlate } from '../shell/BrandPlate.tsx';
import { LinkedInMark, YouTubeMark } from './marks.tsx';
import { COMPANY, type SectionId } from './site-content.ts';
import { usePublicContact } from './usePublicContact.ts';

/**
 * `as const` keeps each entry a [path, label] pair; as plain string arrays the list would not fit
 * the parameter of links(). The path is also the React key there, so it may occur once per list.
 */
const USEFUL = [
  ['/', 'Home'],
  ['/about', 'About us'],
  ['/contact', 'Contact us'],
  ['/api-docs', 'API documentation'],
  ['/login', 'Login'],
  ['/register', 'Create account'],
] as const;

/**
 * Names alone are enough, because every button leads to the same 'services' section. Each name is
 * its own React key and must stay unique.
 */
const SERVICES = [
  'Mobile recharge',
  'DTH recharge',
  'Bill payments',
  'PAN card services',
  'UPI ATM & banking',
  'Insurance & more',
];

const LEGAL = [
  ['/terms', 'Terms & conditions'],
  ['/privacy', 'Privacy policy'],
  ['/refund', 'Refund policy'],
] as const;

/**
 * One look for router links, service buttons and contact anchors. text-left is there for the
 * buttons, which browsers centre by default.
 */
const line = 'flex min-h-9 items-center text-left text-dense text-soft hover:text-ink hover:underline';

const Column = ({ title, children }: { title: string; children: ReactNode }) => (
  <div>
    <h2 className="mb-1 font-semibold">{title}</h2>
    {children}
  </div>
);

/**
 * A plain function, not a component: it returns an array of keyed links that goes straight into a
 * Column as its children.
 */
const links = (entries: readonly (readonly [to: string, label: string])[]) =>
  entries.map(([to, label]) => (
    <Link key={to} to={to} className={line}>
      {label}
    </Link>
  ));

/**
 * An href such as 'https:…' opens in a new tab, and noreferrer keeps the page's address from the
 * target. For 'mailto:…' the condition is false, and spreading false adds no attributes, so no
 * empty tab is opened for the mail program. An icon has no text, so aria-label gives the link its
 * name.
 */
const IconLink = ({ href, label, children }: { href: string; label: string; children: ReactNode }) => (
  <a
    href={href}
    aria-label={label}
    {...(!href.startsWith('mailto:') && { target: '_blank', rel: 'noreferrer' })}
    className="grid size-11 place-items-center rounded-full bg-sunk text-soft transition hover:text-brand"
  >
    {children}
  </a>
);

export function PublicFooter({ goTo }: { goTo: (section: SectionId) => void }) {
  // mobile1, email and address together decide on the Contact column: if all three are empty, its
  // heading goes too. wa has no part in that test, as it appears only among the icons.
  const { mobile1, email, address, wa } = usePublicContact();
  // Read during render and not once at module load, so each render asks for the settings again.
  const { linkedin, youtube, android_app } = clientSettings();
  return (
    <footer className="border-line border-t bg-card">
      <div className="mx-auto grid max-w-[1120px] grid-cols-2 gap-x-6 gap-y-8 px-4 py-10 side:grid-cols-[1.5fr_1fr_1fr_1.2fr] side:px-8">
        <div className="col-span-2 max-w-90 side:col-span-1">
          <BrandPlate height={40} />
          <p className="mt-3 text-dense text-soft">
            {PRODUCT} brings recharges, bill payments, PAN and banking services to retailers, distributors and
            API partners, from one wallet.
          </p>
          <p className="mt-4 flex gap-2">
            {linkedin && (
              <IconLink href={linkedin} label="LinkedIn">
                <LinkedInMark />
              </IconLink>
            )}
            {youtube && (
              <IconLink href={youtube} label="YouTube">
                <YouTubeMark />
              </IconLink>
            )}
            {wa && (
              <IconLink href={wa} label="WhatsApp">
                <MessageCircle aria-hidden className="size-5" />
              </IconLink>
            )}
            {email && (
              <IconLink href={`mailto:${email}`} label="E-mail">
                <Mail aria-hidden className="size-5" />
              </IconLink>
            )}
          </p>
          {android_app && (
            <a
              {...ANDROID_APP}
              className="mt-4 inline-flex items-center gap-3 rounded-field border border-line px-4 py-2 transition hover:border-edge"
            >
              <Smartphone aria-hidden className="size-6 text-brand" />
              <span>
                <span className="block text-faint text-xs">Get it on</span>
                <span className="block font-semibold">Android app</span>
              </span>
            </a>
          )}
        </div>
        <Column title="Useful links">{links(USEFUL)}</Column>
        <Column title="Our services">
          {SERVICES.map((name) => (
            <button key={name} type="button" onClick={() => goTo('services')} className={line}>
              {name}
            </button>
          ))}
        </Column>
        <div className="col-span-2 grid grid-cols-2 content-start gap-6 side:col-span-1 side:grid-cols-1">
          <Column title="Legal">{links(LEGAL)}</Column>
          {(mobile1 || email || address) && (
            <Column title="Contact">
              {mobile1 && (
                <a href={callLink(mobile1)} className={line}>
                  {phoneText(mobile1)}
                </a>
              )}
              {email && (
                <a href={`mailto:${email}`} className={`${line} wrap-anywhere`}>
                  {email}
                </a>
              )}
              {address && <p className="selectable mt-1 text-dense text-soft">{address}</p>}
            </Column>
          )}
        </div>
      </div>
      <p className="border-line border-t px-16 py-5 text-center text-faint text-sm">
        © {new Date().getFullYear()} {COMPANY}. All rights reserved.
      </p>
    </footer>
  );
}
