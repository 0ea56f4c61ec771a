/*
 * Plays a service that takes PAN applications and corrections, updates them, prepares their forms
 * and lists proofs. Requests enter through answer, which checks the API key and picks a handler by
 * path. receive has to come first for an order_id, because update and generate only look up what
 * it stored in applications. That record, kept by the world under 'paam', is also read by the page
 * that serves the forms and by the panel.
 */
import { randomInt } from 'node:crypto';
import type { Simulator } from './company.ts';
import { live, safe, stand_in_page, state } from './html.ts';
import { ORDER_OUTCOMES, type Outcome, outcome_of_number } from './outcomes.ts';
import { type Answer, bytes, json, type Visit } from './visit.ts';

export const PAAM_KEY = 'demo-paam-key-0001';

const PROOFS = {
  identity: ['AADHAAR Card issued by UIDAI', 'Driving License', 'Passport', "Elector's photo identity card"],
  address: ['AADHAAR Card issued by UIDAI', 'Electricity Bill', 'Bank account statement', 'Passport'],
  dob: ['AADHAAR Card issued by UIDAI', 'Birth Certificate', 'Matriculation certificate', 'Passport'],
};

/** One without an acknowledgement number was received, and never gets further. */
type Application = { name: string; ack_no: string; updates: number; forms: number };

/**
 * Neither helper sets an HTTP status, so a refusal differs from an acceptance in the body only:
 * success is false and data.status is 'failed'.
 */
const answer = (message: string, data: object) => json({ success: true, message, data });
const failed = (message: string) => json({ success: false, message, data: { status: 'failed', message } });

/**
 * Empty parts are dropped before joining, so ASHA, no middle name and ROY give "ASHA ROY" with a
 * single space.
 */
const name_in = ({ fields }: Visit) =>
  [fields.first_name, fields.middle_name, fields.last_name].filter(Boolean).join(' ');

async function pdf(title: string, { name, ack_no }: Application): Promise<Buffer> {
  const { PDFDocument } = await import('@cantoo/pdf-lib');
  const document = await PDFDocument.create();
  // The built-in font has Latin letters only.
  const lines = [
    title,
    `Applicant: ${name.replace(/[^ -~]/g, '?')}`,
    `Acknowledgement: ${ack_no}`,
    'Simulated. Nothing here is real.',
  ];
  // One call draws all four lines: y counts up from the bottom of the page, so they stand at 760,
  // 728, 696 and 664.
  document.addPage().drawText(lines.join('\n'), { x: 60, y: 760, size: 16, lineHeight: 32 });
  return Buffer.from(await document.save());
}

/** PAAM Connect, which takes paper applications to Protean and writes their forms. */
export const paam: Simulator = (world) => {
  const applications = world.kept<Record<string, Application>>('paam', () => ({}));
  // Looks at own properties only, so an order_id such as "constructor" finds nothing instead of an
  // inherited member.
  const named = ({ fields: { order_id = '' } }: Visit) =>
    Object.hasOwn(applications, order_id) ? applications[order_id] : undefined;

  async function receive(visit: Visit): Promise<Answer> {
    const { order_id = '', mobile = '' } = visit.fields;
    // A repeated order_id is turned away here because storing it again would replace the first
    // application and its acknowledgement number.
    if (!/^[A-Z\d]{5,20}$/.test(order_id) || named(visit))
      return json({ message: 'order_id is invalid or was used before' }, 422);
    const outcome: Outcome = visit.choice ?? outcome_of_number(mobile);
    if (outcome === 'refused') return failed('The name does not match the Aadhaar record.');
    // 88 and thirteen random digits make fifteen. The empty number is what later makes update and
    // generate answer "Application not found."
    const ack_no = outcome === 'pending-failed' ? '' : `88${randomInt(1e12, 1e13)}`;
    const application = { name: name_in(visit), ack_no, updates: 0, forms: 0 };
    // Stored before the reply is built, so an application whose reply is pending, cut off or
    // unreadable can still be found by a later call.
    applications[order_id] = application;
    // Drops the first two characters: AB12345 is answered as PAAM-12345. Later calls still have to
    // send AB12345, the key of the record.
    const reference = `PAAM-${order_id.slice(2)}`;
    // Both replies look alike. The difference is in the stored ack_no: with 'pending' it is
    // already there, so the form can be had at the next call.
    if (outcome === 'pending' || outcome === 'pending-failed')
      return answer('Application received', { status: 'pending', order_id: reference });
    const ack_pdf = (await pdf('PAN acknowledgement', application)).toString('base64');
    const accepted = answer('Application submitted', {
      status: 'success',
      order_id: reference,
      ack_no,
      ack_pdf,
    });
    if (outcome !== 'silent') return { ...accepted, manner: outcome };
    // The service would wait for ever.
    await world.pause(10);
    return { ...accepted, manner: 'cut-off' };
  }

  function update(visit: Visit): Answer {
    const application = named(visit);
    if (!application?.ack_no) return failed('Application not found.');
    const { photo_image, signature_image, documents_pdf } = visit.fields;
    // Comes before the chosen refusal, so an incomplete update hears about its missing parts even
    // when 'refused' was chosen.
    if (!photo_image || !signature_image || !documents_pdf?.startsWith('JVBER'))
      return failed('Photo, signature and documents are required.');
    if (visit.choice === 'refused') return failed('The documents are not readable.');
    // Changes the stored object in place. The name comes from this update alone, so one that sends
    // no name fields leaves the name empty.
    Object.assign(application, { name: name_in(visit), updates: application.updates + 1 });
    return answer('Application updated', { status: 'success' });
  }

  function generate(visit: Visit): Answer {
    const application = named(visit);
    if (!application?.ack_no) return failed('Application not found.');
    if (visit.choice === 'refused') return failed('The form could not be written.');
    // Three plain calls leave the count at 1; a fourth with force_generate 'true' makes it 2.
    if (application.forms === 0 || visit.fields.force_generate === 'true') application.forms += 1;
    // Only the address is made here; the PDF is drawn when somebody opens it.
    return answer('Form generated', {
      status: 'success',
      from_pdf: `${world.url}/paam/forms/${application.ack_no}.pdf`,
    });
  }

  const CALLS = new Map<string, (visit: Visit) => Answer | Promise<Answer>>([
    ['application/new', receive],
    ['application/csf', receive],
    ['application/update', update],
    ['prefill/generate', generate],
    [
      'proofs',
      ({ choice }) =>
        choice === 'refused' ? json({ message: 'Under maintenance' }, 503) : answer('OK', PROOFS),
    ],
  ]);

  return {
    name: 'paam',
    label: 'PAAM Connect',
    serves: 'NSDL Offline',
    addresses: { ao_search: '/paam' },
    outcomes: ORDER_OUTCOMES,
    calls: {
      new: 'new PAN',
      csf: 'correction',
      update: 'update',
      generate: 'prefilled form',
      proofs: 'list of proofs',
    },
    async answer(visit) {
      if (visit.headers['x-api-key'] !== PAAM_KEY) return json({ message: 'Invalid API key' }, 401);
      // A handler may return an answer or a promise, as the async method resolves either. Only a
      // path that is not in CALLS leaves undefined and so becomes the 404.
      return CALLS.get(visit.path)?.(visit) ?? json({ message: 'No such call' }, 404);
    },
    async page({ path }) {
      if (path === 'pan/servlet/AOSearch')
        return stand_in_page('AO code search', '<p>Any code will do here, such as WBG / W / 146 / 1.</p>');
      // The form is drawn anew at each visit, so after an update the same address shows the new
      // name.
      const application = Object.values(applications).find(({ ack_no }) => path === `forms/${ack_no}.pdf`);
      return application && bytes(await pdf('Prefilled PAN form', application), 'application/pdf');
    },
    guide: [
      ["applicant's mobile … 91", 'is refused'],
      ['… 93', 'is pending; its form is found when asked'],
      ['… 94', 'is pending; no form is ever found'],
      ['… 95', 'is accepted, but the line is cut after ten seconds'],
      ['… 96', 'is accepted, with an unreadable answer'],
      ['… 97', 'succeeds after three seconds'],
      ['others', 'succeeds at once'],
    ],
    // Filters before cutting, so an older application can still be found by part of its order_id
    // or name in any case. Of the matches, the last twenty in the record are shown in reverse.
    panel: (about) =>
      live(
        'paam-applications',
        Object.entries(applications)
          .filter(([order_id, { name }]) => `${order_id} ${name}`.toLowerCase().includes(about.toLowerCase()))
          .slice(-20)
          .reverse()
          .map(
            ([order_id, { name, ack_no, updates, forms }]) =>
              `<li><b>${safe(name)}</b> ${state(ack_no ? 'ok' : 'wait', ack_no || 'never accepted')}<p class="text">${safe(order_id)} · updates: ${updates} · forms: ${forms}</p></li>`,
          ),
        'No applications yet.',
      ),
  };
};
