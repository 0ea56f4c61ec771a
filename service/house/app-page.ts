import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import type { ClientSettings } from '../../contract/client-settings.ts';
import { deployment, home_folder, local_config, outside } from '../frame/config.ts';
import { PAYU_FORM } from '../wallet/gateways/payu.ts';
import { RAZORPAY_API, RAZORPAY_CHECKOUT } from '../wallet/gateways/razorpay.ts';
import { known_outside_world } from './home.ts';

type Use = 'script-src' | 'connect-src' | 'frame-src' | 'form-action';

/** What the page may reach outside, by its name under `addresses`: its usual address, and what it is used for. */
const OUTSIDE = {
  checkout: [RAZORPAY_CHECKOUT, 'script-src', 'frame-src'],
  gateway_events: ['https://lumberjack.razorpay.com', 'connect-src'],
  payu_form: [PAYU_FORM, 'form-action'],
  pincode: ['https://api.postalpincode.in/pincode', 'connect-src'],
  razorpay: [RAZORPAY_API, 'connect-src', 'frame-src'],
  religare: ['', 'form-action'],
} satisfies Record<string, [usual: string, ...uses: Use[]]>;

const address_of = (name: keyof typeof OUTSIDE): string => outside(name, OUTSIDE[name][0]);

const origins_for = (use: Use): string[] =>
  Object.entries<[string, ...Use[]]>(OUTSIDE)
    .filter(([, [, ...uses]]) => uses.includes(use))
    .map(([name, [usual]]) => outside(name, usual))
    .filter(Boolean)
    .map(origin);

/** The phone app is offered as soon as its package lies in the home folder. */
export const has_android_app = (): boolean => existsSync(join(home_folder(), 'download', 'kavro.apk'));

/** The built app page, with what holds for this installation: one build serves every home. */
export function app_page(built: string): string {
  const settings: ClientSettings = {
    demo: Boolean(local_config().demo),
    simulators: known_outside_world()?.url,
    checkout_script: address_of('checkout'),
    pin_codes: address_of('pincode'),
    android_app: has_android_app(),
    linkedin: outside('linkedin', 'https://www.linkedin.com/'),
    youtube: outside('youtube', 'https://www.youtube.com/'),
  };
  const policy = `<meta http-equiv="Content-Security-Policy" content="${content_policy(built)}" />`;
  const json = JSON.stringify(settings).replaceAll('<', '\\u003c');
  const block = `<script type="application/json" id="kavro-settings">${json}</script>`;
  return built.replace('<!--policy-->', () => policy).replace('<!--settings-->', () => block);
}

function content_policy(page: string): string {
  const { public_base, app_url } = deployment();
  const sources = {
    'default-src': ["'self'"],
    'script-src': ["'self'", ...origins_for('script-src'), ...script_hashes(page)],
    'style-src': ["'self'", "'unsafe-inline'"],
    'img-src': ["'self'", 'data:', 'blob:', 'https:', 'http:'],
    'font-src': ["'self'", 'data:'],
    'connect-src': [
      "'self'",
      ...[public_base, app_url].filter(Boolean).map(origin),
      ...origins_for('connect-src'),
      // Fingerprint devices answer on this computer.
      'http://127.0.0.1:*',
      'http://localhost:*',
      // The phone app hands over files as such links.
      'blob:',
      'data:',
    ],
    'frame-src': ['blob:', ...origins_for('frame-src')],
    'object-src': ['blob:'],
    'base-uri': ["'self'"],
    'form-action': ["'self'", 'https:', ...origins_for('form-action')],
  };
  return Object.entries(sources)
    .map(([directive, allowed]) => `${directive} ${[...new Set(allowed)].join(' ')}`)
    .join('; ');
}

/** The page's own inline scripts, and the empty one: it does nothing, so refusing it would only fill the console. */
function script_hashes(page: string): string[] {
  const inline = [...page.matchAll(/<script>([\s\S]*?)<\/script>/g)].map(([, script]) => script!);
  return ['', ...inline].map((script) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`);
}

const origin = (address: string): string => new URL(address).origin;
