/*
 * Plays a PAN application from the form to its end. A form that is taken becomes a record in one
 * kept list, and the calls for status, receipt, tracking, documents and objection find it there by
 * order_id or ref_id, so submitting has to come first. Some of those calls return links to the
 * pages served here. A POST to such a page changes the record and sends the browser back to the
 * address that came with the form.
 */
import { randomInt } from 'node:crypto';
import { state_name } from '../../contract/indian-states.ts';
import { applicant_name, type Pan2Form } from '../../contract/uti.ts';
import { button, buttons, safe, stand_in_page } from '../html.ts';
import { outcome_of_number } from '../outcomes.ts';
import { type Answer, bytes, redirect, type Visit } from '../visit.ts';
import { type Desk, says } from './desk.ts';

/**
 * The field fails is settled on submission and only read afterwards, while news and objection
 * change when a page is posted. The field back is where the browser goes after that.
 */
type Application = Record<'order_id' | 'txn_id' | 'ref_id' | 'name' | 'back' | 'news', string> &
  Record<'fails' | 'objection', boolean>;

const MAHARASHTRA = ['MUMBAI', 'NAGPUR', 'NASHIK', 'PUNE', 'THANE'];

/**
 * Only state 19 has a list of its own. Others get three districts made from the state's name, with
 * CENTRAL, NORTH or SOUTH before it.
 */
const districts_of = (state: string) =>
  state === '19' ? MAHARASHTRA : ['CENTRAL', 'NORTH', 'SOUTH'].map((part) => `${part} ${state_name(state)}`);

/**
 * The name comes from the form and is escaped; both ids are made in submit from fixed letters, a
 * hyphen and digits.
 */
const receipt_html = ({ name, ref_id, txn_id }: Application) =>
  `<h2>Acknowledgement of Form 49A</h2><p>${safe(name)}</p><p>Application ${ref_id} · Payment ${txn_id}</p>`;

/**
 * The ref_id holds no bracket or backslash, which would need escaping inside a PDF text string.
 */
const receipt_pdf = ({ ref_id }: Application) => `%PDF-1.4
1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj
2 0 obj<</Type/Pages/Kids[3 0 R]/Count 1>>endobj
3 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 420 200]/Contents 4 0 R
/Resources<</Font<</F<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>>>>>>>endobj
4 0 obj<</Length 66>>stream
BT /F 14 Tf 30 100 Td (Simulated acknowledgement ${ref_id}) Tj ET
endstream endobj
trailer<</Root 1 0 R>>
%%EOF`;

/** Takes Form 49A for UTI. What is pending has its end by the time somebody asks. */
export const pan2: Desk = (world) => {
  const applications = world.kept('rechpay-pan2', (): Application[] => []);

  // An explicit choice beats the outcome that the mobile number stands for. The outcomes refused
  // and notice return before the push, so later calls do not find such an application.
  function submit({ fields, choice }: Visit): Answer {
    const form: Pan2Form = JSON.parse(fields.form_data ?? '{}');
    const outcome = choice ?? outcome_of_number(form.mobile);
    if (outcome === 'refused') return says('Failed', 'A PAN exists for this Aadhaar');
    // Whoever answers an application with that alone has not taken it.
    if (outcome === 'notice') return { ...says('Failed', ''), manner: outcome };
    // With an explicit choice the ending is blank, so a mobile in … 99 raises no objection then.
    // Without one, … 98 sets fails and … 99 sets objection.
    const ending = choice ? '' : form.mobile.slice(-2);
    // One number of nine digits serves all three ids: 123456789 gives UP123456789, PY123456789 and
    // U-123456789.
    const number = randomInt(1e8, 1e9);
    const ids = { order_id: `UP${number}`, txn_id: `PY${number}`, ref_id: `U-${number}` };
    applications.push({
      ...ids,
      name: applicant_name(form),
      back: fields.redirect_url ?? '',
      news: 'Waiting for documents',
      fails: outcome === 'pending-failed' || ending === '98',
      objection: ending === '99',
    });
    // The record already has its real ref_id, but the caller gets “Under Process” because that key
    // comes after the spread. Until a later call tells the ref_id, the caller has to ask by
    // order_id.
    if (outcome.startsWith('pending'))
      return says('Pending', 'Form received', { ...ids, ref_id: 'Under Process', dob: form.dob });
    return { ...says('Success', 'Form accepted', { ...ids, dob: form.dob }), manner: outcome };
  }

  /** A call about one application, which it names by either of its numbers. */
  const about = (label: string, tell: (application: Application, visit: Visit) => object) => ({
    label,
    answer(visit: Visit) {
      const { order_id, ref_id } = visit.fields;
      // One matching number is enough. A field that was not sent matches nothing, since submit
      // gives each record both ids.
      const found = applications.find((one) => one.order_id === order_id || one.ref_id === ref_id);
      if (!found || visit.choice === 'refused') return says('Failed', 'Application not found');
      return says('Success', 'Record found', tell(found, visit));
    },
  });

  // The shape of this address has to fit the pattern in page, or the link leads nowhere.
  const link = (page: string, { order_id }: Application) => `${world.url}/rechpay/pan2/${page}/${order_id}`;

  function page({ method, path }: Visit): Answer | undefined {
    // A path that does not match leaves order_id undefined, so no application is found and the
    // visit has no page here.
    const [, which, order_id] = /^pan2\/(\w+)\/(\w+)$/.exec(path) ?? [];
    const application = applications.find((one) => one.order_id === order_id);
    if (!application) return undefined;
    if (which === 'receipt') return bytes(receipt_pdf(application), 'application/pdf');
    const corrects = which === 'objection';
    // Looking at the page changes nothing. The button posts to the same path, and only that POST
    // moves the application on.
    if (method !== 'POST') {
      const send = button(corrects ? 'Send the correction' : 'Upload the documents', `/rechpay/${path}`);
      const content = `<p>${safe(application.name)}, application ${application.ref_id}</p>${buttons(send)}`;
      return stand_in_page(corrects ? 'UTI: answer an objection' : 'UTI: documents', content);
    }
    application.news = corrects ? 'Correction received' : 'Documents received';
    // Tracking shows “On hold” as long as this flag is set, whatever the news is. Clearing it lets
    // “Correction received” appear.
    if (corrects) application.objection = false;
    // The result is joined with an ampersand, so the return address has to contain a query
    // already.
    return redirect(`${application.back}&encrypted_data=${order_id}`);
  }

  return {
    calls: {
      pancard: { label: 'PAN 2.0 application', answer: submit },
      pancard_district: {
        label: 'districts',
        // The name lookup doubles as the check: a code without a name, or an empty one, is
        // refused.
        answer: ({ fields: { state = '' }, choice }) =>
          state_name(state) && choice !== 'refused'
            ? says('Success', 'Districts found', districts_of(state))
            : says('Failed', 'No such state'),
      },
      pancard_aodetails: {
        label: 'AO code',
        answer: () =>
          says('Success', 'AO found', { area_code: 'PNE', ao_type: 'W', range_code: '61', ao_no: '1' }),
      },
      pancard_status: about('PAN 2.0 status', ({ fails, ref_id, txn_id }, { choice }) => {
        // Whoever was told “Pending” on submission gets an end here, Failed or Success by the flag
        // set then. Only a choice of pending on this very call holds the end back.
        const end = fails ? 'Failed' : 'Success';
        return { status: choice === 'pending' ? 'Pending' : end, ref_id, txn_id };
      }),
      pancard_receipt: about('PAN 2.0 receipt', (application) => ({
        pan_from_pdf: link('receipt', application),
        pan_receipt_html: Buffer.from(receipt_html(application)).toString('base64'),
      })),
      pancard_track: about('PAN 2.0 tracking', ({ ref_id, name, news, objection }) => ({
        application_no: ref_id,
        applicant_name: name,
        application_status: objection ? 'On hold' : news,
        objection_status: objection,
        objection_reason: objection ? 'The proof of address cannot be read.' : '',
      })),
      pancard_docsupload: about('PAN 2.0 documents', (one) => ({ redirect_url: link('documents', one) })),
      pancard_objection: about('PAN 2.0 objection', (one) => ({ redirect_url: link('objection', one) })),
    },
    page,
    guide: [
      ['PAN 2.0, mobile … 91', 'is refused'],
      ['… 93, 94', 'is pending, then confirmed or refunded'],
      ['… 95, 96', 'gets no readable answer, and waits for the office'],
      ['… 97', 'is accepted after three seconds'],
      ['… 98', 'is accepted, and fails when it is asked about'],
      ['… 99', 'succeeds, but tracking tells of an objection'],
      ['others', 'are accepted at once'],
    ],
  };
};
