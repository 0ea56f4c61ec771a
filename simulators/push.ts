/*
 * Accepts a push message, checks it and delivers it to the world as text. The checks run from the
 * address over the key to the content and the receivers, and the first that fails decides the
 * answer. Nothing is delivered until all have passed.
 */
import { randomUUID } from 'node:crypto';
import { type Answer, json, type Visit } from './visit.ts';
import type { World } from './world.ts';

/** Phones that have the app, as far as a message to everybody is concerned. */
const PHONES = 25;

interface Notification {
  app_id?: string;
  headings?: { en?: string };
  contents?: { en?: string };
  included_segments?: string[];
  include_aliases?: { external_id?: string[] };
}

/**
 * An unreadable body, or a JSON `null`, becomes an empty notification, so it ends in the 400 for
 * missing fields instead of an exception.
 */
function read(body: string): Notification {
  try {
    return JSON.parse(body) ?? {};
  } catch {
    return {};
  }
}

/** The push service: one address that ends in `notifications`, with a bearer key. */
export function push_service({ path, method, body, headers, choice }: Visit, world: World): Answer {
  if (method !== 'POST' || !/(^|\/)notifications$/.test(path))
    return json({ errors: ['No such address'] }, 404);
  const key = /^Bearer (\S.*)/.exec(headers.authorization ?? '')?.[1];
  if (!key || key.endsWith('91')) return json({ errors: ['Access denied'] }, 403);
  const { app_id, headings, contents, included_segments, include_aliases } = read(body);
  const members = include_aliases?.external_id;
  if (!app_id || !contents?.en) return json({ errors: ['app_id and contents are needed'] }, 400);
  if (!members?.length && !included_segments?.length) return json({ errors: ['Nobody to send to'] }, 400);
  if (choice === 'refused') return json({ errors: ['The app is switched off'] }, 400);
  // Names at most five members: of seven, five are listed and ` …` stands for the rest.
  const to = members
    ? `members ${members.slice(0, 5).join(', ')}${members.length > 5 ? ' …' : ''}`
    : 'everybody';
  // Filtering drops a missing heading, so the text doesn't start with an empty line.
  world.deliver(to, [headings?.en, contents.en].filter(Boolean).join('\n'), 'Push');
  return json({ id: randomUUID(), recipients: members?.length ?? PHONES });
}
