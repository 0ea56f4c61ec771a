/*
 * Gives the plain part of the guide: how to start, which rules hold for a call, and what to mind
 * before going live. These are fixed texts in cards; only the first command depends on the address
 * that the page passes in. The advice on orderid and Pending repeats what the answers and
 * endpoints say elsewhere, so the places have to agree.
 */
import { Check, KeyRound, RefreshCw, ShieldCheck } from 'lucide-react';
import { Link } from 'react-router';
import { Card } from '../../kit/Card.tsx';
import { firstCommand } from './code.ts';
import { RoadOfACall } from './diagrams.tsx';
import { Code, CodeBlock, Remark } from './pieces.tsx';

/**
 * Pairs of title and text. The place in the list gives the printed number, and the title serves as
 * the key, so titles must differ.
 */
const STEPS = [
  ['Get an API partner account', 'Ask us. We approve it and your KYC must be complete.'],
  [
    'Add your server IP',
    'Login, open API Access, add the fixed IP of your server. Calls from other IPs are refused.',
  ],
  ['Create your key', 'The same page gives the API key and a Secret (for callbacks). Keep both private.'],
  ['Add money and call', 'Fill your wallet, then try the balance call below.'],
];

/**
 * The index starts at 0, hence `at + 1`: the first step is shown as 1. The last step speaks of the
 * balance call below, which is the command under the list, so the two belong together.
 */
export const FirstSteps = ({ address }: { address: string }) => (
  <Card title="Start in 4 steps">
    <ol className="mb-4 grid grid-cols-1 gap-4 wide:grid-cols-2">
      {STEPS.map(([title, text], at) => (
        <li key={title} className="flex gap-3">
          <span
            aria-hidden
            className="grid size-7 shrink-0 place-items-center rounded-full bg-brand-tint font-semibold text-brand text-dense"
          >
            {at + 1}
          </span>
          <p className="text-dense text-soft">
            <b className="block font-semibold text-base text-ink">{title}</b>
            {text}
          </p>
        </li>
      ))}
    </ol>
    <CodeBlock text={firstCommand(address)} />
  </Card>
);

/**
 * The form of an orderid, 6-40 characters, is also written in the fields of the recharge action in
 * the catalogue; change both together.
 */
export const Rules = () => (
  <Card title="How it works">
    <div className="grid grid-cols-1 gap-3">
      <RoadOfACall />
      <Remark icon={KeyRound}>
        <b>Key</b> goes in the <Code>X-API-Key</Code> header, never in a link. Use HTTPS and POST with a JSON
        body.
      </Remark>
      <Remark icon={RefreshCw}>
        <b>orderid</b> is your own unique id (6-40 letters, digits, - or _) for every order. Send the same
        orderid again and you get the first answer back, so a retry after a timeout can never charge twice. If
        that is still Pending, ask <Code>status</Code> a minute later.
      </Remark>
      <Remark icon={ShieldCheck}>
        You can only see and dispute <b>your own</b> orders.
      </Remark>
    </div>
  </Card>
);

/**
 * Never resending a Pending order means not sending it under a new orderid. A repeat with the same
 * one gives the first answer back, as the rules above state.
 */
export const BeforeGoingLive = () => (
  <Card title="Before you go live">
    <div className="grid grid-cols-1 gap-2.5">
      <Remark icon={Check}>Test with a small recharge on your own number first.</Remark>
      <Remark icon={Check}>
        Save your orderid before you call, so you can always ask <Code>status</Code>.
      </Remark>
      <Remark icon={Check}>Treat Pending as "not final". Never resend a Pending order.</Remark>
      <Remark icon={Check}>
        Keep the key and Secret on your server only. Generate a new key if you think it leaked.
      </Remark>
      <p className="mt-1">
        Need help?{' '}
        <Link to="/contact" className="font-semibold text-brand underline">
          Contact us
        </Link>
        .
      </p>
    </div>
  </Card>
);
