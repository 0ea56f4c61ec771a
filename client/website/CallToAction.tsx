import { Rocket } from 'lucide-react';
import { Link } from 'react-router';
import { buttonLook } from '../kit/Button.tsx';
import { INVITATION } from './site-content.ts';

/** The closing band of a public page. */
export const CallToAction = ({ line = INVITATION }: { line?: string }) => (
  <section className="lp-rv flex flex-col items-center gap-4 rounded-sheet bg-card px-5 py-9 text-center shadow-card wide:py-12">
    <span className="grid size-14 place-items-center rounded-full bg-brand-tint text-brand">
      <Rocket aria-hidden className="size-7" />
    </span>
    <div>
      <h2 className="font-semibold text-2xl">Ready to grow your business?</h2>
      <p className="mt-1 text-pretty text-soft">{line}</p>
    </div>
    <p className="flex flex-wrap justify-center gap-3">
      <Link to="/register" className={buttonLook({ size: 'large' })}>
        Create free account
      </Link>
      <Link to="/contact" className={buttonLook({ kind: 'plain', size: 'large' })}>
        Talk to us
      </Link>
    </p>
  </section>
);
