/*
 * Plays a service that opens PAN applications, resumes them and tells their state. Every call
 * passes the check of username and token and is then picked by its exact path; the calls share one
 * list of applications, found by the caller's order id. An application ends through end(), here
 * when its state is asked. The customer's page finds the same record by txid instead.
 */
import { randomBytes } from 'node:crypto';
import type { Simulator } from '../company.ts';
import { live, stand_in_page } from '../html.ts';
import { ORDER_OUTCOMES, type Outcome, outcome_of_number } from '../outcomes.ts';
import { type Answer, json, type Visit } from '../visit.ts';
import { type Application, type End, end } from './applications.ts';
import { application_item, page_path, protean_page } from './protean.ts';

/**
 * Outcomes not named here leave fate undefined, so asking does not end the application.
 */
const FATES: Partial<Record<Outcome, End>> = { pending: 'Success', 'pending-failed': 'Failure' };

const failure = (message: string) => json({ status: 'Failure', message });

export const inspay: Simulator = (world) => {
  const { applications } = world.kept('inspay', () => ({ applications: [] as Application[] }));
  const named = ({ fields }: Visit) => applications.find(({ order }) => order === fields.orderid);

  // Shared by open() and resume(): a resumed application gets the same txid and address as at
  // first, not a new one.
  const opened = (application: Application) =>
    json({
      status: 'Success',
      message: 'Pan Redirection url created',
      txid: application.txid,
      url: world.url + page_path(application),
    });

  function open(visit: Visit): Answer {
    const { number: mobile = '', mode = '', orderid: order = '' } = visit.fields;
    const known = named(visit);
    // A repeat is counted and refused, and the first application stays as it was, whatever the new
    // fields say.
    if (known) {
      known.calls += 1;
      return failure('Duplicate order id');
    }
    const outcome = visit.choice ?? outcome_of_number(mobile);
    const refused = outcome === 'refused';
    // A refused application is recorded too, already as Failure, so its order id is used up. The
    // kind is the end of the path: "v4/nsdl/correction" gives "correction".
    const application: Application = {
      order,
      txid: randomBytes(8).toString('hex'),
      mobile,
      kind: visit.path.replace('v4/nsdl/', ''),
      mode,
      status: refused ? 'Failure' : 'Pending',
      opid: refused ? 'Application not accepted' : '',
      fate: FATES[outcome],
      calls: 1,
      at: new Date().toISOString(),
    };
    applications.unshift(application);
    // For a refusal, opid holds the reason and doubles as the message.
    return { ...(refused ? failure(application.opid) : opened(application)), manner: outcome };
  }

  function resume(visit: Visit): Answer {
    const application = named(visit);
    // Only a pending application goes on. One with a fate can still be resumed until its state is
    // asked, because nothing has ended it yet.
    const goes_on = application?.status === 'Pending' && visit.choice !== 'refused';
    return goes_on ? opened(application) : failure('This application is closed');
  }

  function status(visit: Visit): Answer {
    const application = named(visit);
    if (!application || visit.choice === 'refused') return failure('No such order');
    // Choosing "pending" for the visit holds the end back: this answer still says Pending, and a
    // later call can settle it.
    if (application.fate && visit.choice !== 'pending') end(application, application.fate);
    const { status, opid, txid, order: orderid } = application;
    return json({ status, opid, txid, orderid });
  }

  // Exact paths, without a pattern. A new PAN and a correction share open(), which tells them
  // apart only by kind.
  const calls = new Map([
    ['v4/nsdl/new_pan', open],
    ['v4/nsdl/correction', open],
    ['v4/nsdl/incomplete', resume],
    ['v3/recharge/status', status],
  ]);

  return {
    name: 'inspay',
    label: 'InsPay',
    serves: 'NSDL e-KYC PAN',
    address: '/nsdl/',
    outcomes: ORDER_OUTCOMES,
    calls: { new_pan: 'new PAN', correction: 'correction', incomplete: 'resume', status: 'status' },
    answer(visit) {
      if (visit.fields.username !== 'demo' || visit.fields.token !== 'demo')
        return failure('Invalid username or token');
      // An unknown path is the only failure here with HTTP status 404; the others tell it in the
      // body through failure().
      return calls.get(visit.path)?.(visit) ?? { ...failure('No such call'), status: 404 };
    },
    page(visit) {
      if (!visit.path.startsWith('protean/')) return undefined;
      // The address carries txid, which is random, and not the caller's order id.
      const application = applications.find(({ txid }) => visit.path === `protean/${txid}`);
      if (application) return protean_page(world, application, visit);
      return { ...stand_in_page('Protean e-KYC', '<p>No such application.</p>'), status: 404 };
    },
    guide: [
      ['mobile … 91', 'is refused'],
      ['… 93, 94', 'succeeds, or fails, when it is asked about'],
      ['… 95, 96', 'is opened, but the answer is lost or unreadable'],
      ['… 97', 'is opened after three seconds'],
      ['others', 'waits for its Protean page'],
    ],
    panel(about) {
      // Finds by order id or mobile number. New applications are put in front, so the cut keeps
      // the latest 30.
      const wanted = applications.filter(({ order, mobile }) => `${order} ${mobile}`.includes(about));
      return live('inspay-applications', wanted.slice(0, 30).map(application_item), 'No application yet.');
    },
  };
};
