/*
 * The help page: contact buttons, a form for a new query and the list of earlier ones. The contact
 * details and the queries load separately, so neither waits for the other. The list is reloaded
 * both after a query is sent and when supportNews reports something.
 */
import { useEffect } from 'react';
import { callApi } from '../frame/api.ts';
import { supportNews } from '../inbox/notifications.ts';
import { useLoad } from '../kit/useLoad.ts';
import { ContactButtons } from './ContactButtons.tsx';
import { loadHelp } from './contact.ts';
import { Intro } from './Intro.tsx';
import { MyQueries, type Query } from './support/MyQueries.tsx';
import { QueryForm } from './support/QueryForm.tsx';

// Without a last day the service takes its own today, which a phone with a wrong clock would miss.
const loadQueries = () =>
  callApi<Query[] | null>('support', 'list', { from_date: '2020-01-01', _quiet: true });

export default function Support() {
  const contact = useLoad(loadHelp, [], 'support-contact').data;
  const { mobile1, mobile2, email, timings } = contact ?? {};
  const queries = useLoad(loadQueries);
  // Taken out of queries so that the effect depends on this function alone and not on the whole
  // object.
  const { reload } = queries;
  // What watch returns is passed on to React as the cleanup of the effect, so the arrow must keep
  // returning it.
  useEffect(() => supportNews.watch(reload), [reload]);
  const welcome = timings
    ? `We are available ${timings}.`
    : 'Call us, message us or send a query below. We reply as soon as we can.';
  // Until the contact is known the text is a non-breaking space: Intro draws no paragraph for an
  // empty text, and the page would jump when the real one came. WhatsApp falls back to the second
  // mobile number, while the call button uses the first only.
  return (
    <div className="grid grid-cols-1 items-start gap-4 split:grid-cols-2">
      <div className="col-span-full">
        <Intro title="How can we help you?" text={contact ? welcome : '\u00a0'}>
          <ContactButtons phone={mobile1} whatsApp={mobile1 || mobile2} email={email} />
        </Intro>
      </div>
      <div>
        <QueryForm onSent={reload} />
        <ul className="mt-3 grid list-disc gap-1 pr-4 pl-8 text-sm text-soft">
          <li>Keep the transaction ID ready. It gets you an answer faster.</li>
          <li>A pending recharge settles by itself in most cases. Wait 10 minutes before you write.</li>
          <li>{timings ? `Support hours: ${timings}.` : 'Queries are answered in office hours.'}</li>
        </ul>
      </div>
      <MyQueries queries={queries} />
    </div>
  );
}
