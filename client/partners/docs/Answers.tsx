/*
 * Explains what the API sends back: the four kinds of answer with a sample of each, the course of
 * an order, and the codes of refused requests. Both cards are drawn from constant tables, so a
 * changed rule is mostly a changed row. Nothing is asked from the server here, and limits named in
 * the texts are plain words that have to be kept in step by hand.
 */
import { CircleAlert, CircleCheck, CircleX, Clock, Undo2, Wallet } from 'lucide-react';
import { Card } from '../../kit/Card.tsx';
import { LifeOfAnOrder } from './diagrams.tsx';
import { Code, CodeBlock, FieldList, Remark } from './pieces.tsx';
import { SHORT_SAMPLES } from './samples.ts';

/**
 * The title is more than a heading: it is also the key into SHORT_SAMPLES and the key of the
 * rendered card. `as const` keeps the titles as literal types, so that look-up is checked by the
 * compiler. A new kind needs a sample under the same title.
 */
const KINDS = [
  {
    title: 'Success',
    icon: CircleCheck,
    colour: 'text-ok',
    meaning: 'Done. The service was delivered.',
    advice: 'Save opid (operator reference) and show the customer a success message. Nothing more to do.',
    money: 'Money stays debited.',
  },
  {
    title: 'Pending',
    icon: Clock,
    colour: 'text-wait',
    meaning: 'Accepted, but the operator has not given the final answer yet.',
    advice:
      'Do NOT send the order again. Wait for our callback, or ask status every 1-2 minutes. It becomes Success or Failed by itself.',
    money: 'Money is on hold (debited). Failed later = refunded automatically.',
  },
  {
    title: 'Failed',
    icon: CircleX,
    colour: 'text-bad',
    meaning: 'The operator or provider rejected it. Answer has no "code" field.',
    advice: 'Tell the customer it failed. To try again, send it with a NEW orderid.',
    money: 'Refunded to your wallet automatically (once).',
  },
  {
    title: 'Error',
    icon: CircleAlert,
    colour: 'text-ink',
    meaning: 'We refused the request before doing anything. The answer has a "code" field.',
    advice: 'Read message and code, fix the request. The same orderid can be used again.',
    money: 'Nothing was charged.',
  },
] as const;

/**
 * Each article spans five rows of the outer grid, one for each of its parts: heading, meaning,
 * sample, advice and money. The subgrid lines these parts up between neighbouring cards, so a
 * sixth part needs row-span-5 changed with it.
 */
export const AnswerKinds = () => (
  <Card title="What you get back">
    <p className="text-soft">
      Every answer is JSON with <Code>status</Code> and <Code>message</Code>. There are exactly four kinds:
    </p>
    <div className="mt-3 grid grid-cols-1 gap-3 wide:grid-cols-2">
      {KINDS.map(({ title, icon: Icon, colour, meaning, advice, money }) => (
        <article
          key={title}
          className="row-span-5 grid grid-cols-1 grid-rows-subgrid gap-2 rounded-field border border-line p-3"
        >
          <h3 className={`flex items-center gap-2 font-semibold ${colour}`}>
            <Icon aria-hidden className="size-5" />
            {title}
          </h3>
          <p className="text-dense">{meaning}</p>
          <CodeBlock text={JSON.stringify(SHORT_SAMPLES[title], null, 2)} />
          <p className="text-dense text-soft">
            <b className="font-semibold text-ink">You do:</b> {advice}
          </p>
          <Remark icon={Wallet}>{money}</Remark>
        </article>
      ))}
    </div>
    <h3 className="mt-5 mb-2 font-semibold">Life of one order</h3>
    <LifeOfAnOrder />
    <Remark icon={Undo2}>
      <b>A Success can still be taken back</b>, mostly within ten days: the operator finds that it was not
      delivered, or your dispute is accepted. Your wallet is refunded and status says Failed, but no callback
      comes. So ask status once more before you settle accounts with your own customers.
    </Remark>
  </Card>
);

/**
 * Rows are code, HTTP status, text. Several refusals come with HTTP 200, LOW_BALANCE for one, so a
 * partner's program has to read the code in the answer and cannot go by the HTTP status alone.
 */
const ERRORS = [
  ['INVALID_KEY', 401, 'API key missing or wrong. 20 wrong tries from one IP block that IP for 10 minutes.'],
  [
    'IP_NOT_ALLOWED',
    403,
    'The call came from an IP that is not in your list. The message shows the IP we saw.',
  ],
  ['ACCOUNT_INACTIVE', 403, 'Your account is not approved.'],
  ['KYC_REQUIRED', 403, 'KYC must be completed before orders.'],
  ['HTTPS_REQUIRED', 403, 'Call the https address.'],
  [
    'RATE_LIMIT',
    429,
    'Too many calls (600 a minute, 120 order calls a minute). Nothing was done: send it again a minute later, an order with the same orderid.',
  ],
  ['BAD_INPUT / BAD_ORDERID', 200, 'A field is missing or wrong. The message says which.'],
  ['DUPLICATE_ORDER_ID', 200, 'This orderid was used before for a different request. Use a new one.'],
  ['LOW_BALANCE', 200, 'Wallet Insufficient Balance.'],
  ['DUPLICATE', 200, 'Same number / Aadhaar within 10 minutes, or the agent already exists.'],
  ['NOT_FOUND', 200, 'No such order (or it is not yours).'],
  ['SERVICE_OFF', 503, 'The service is switched off for now.'],
  ['SERVER_ERROR', 500, 'Our side. If you sent an order, call status before sending it again.'],
] as const;

/**
 * FieldList takes name, hint and tag, so the row is turned round: INVALID_KEY, 401 and its text
 * become INVALID_KEY, the text and the tag "HTTP 401".
 */
export const ErrorCodes = () => (
  <Card title="Error codes">
    <p className="mb-1 text-soft">An answer with a code means we refused the request and charged nothing.</p>
    <FieldList fields={ERRORS.map(([code, http, text]) => [code, text, `HTTP ${http}`])} />
  </Card>
);
