/*
 * Presents the partner API on the landing page: a heading and a link to the documentation on one
 * side, a sample request with its answer on the other. The sample text comes from API_SAMPLE, so
 * this component only arranges it.
 */
import { Link } from 'react-router';
import { buttonLook } from '../../kit/Button.tsx';
import { Heading } from '../Heading.tsx';
import { API_SAMPLE } from '../page-content.ts';

/**
 * Request and answer share one pre. JSX drops the line breaks between elements, so the explicit
 * '\n\n' is what puts an empty line between them. min-w-0 allows the figure to become narrower
 * than its longest line.
 */
export const Developers = () => (
  <section className="lp-section grid grid-cols-1 items-center gap-7 side:grid-cols-2 side:gap-14">
    <div className="grid content-start gap-6">
      <Heading eyebrow="For developers" title="Connect your own software with" end="our API">
        You get a partner key and one JSON endpoint for every service. An order answers with one of three
        words: Success, Pending or Failed. The documentation is open to everybody.
      </Heading>
      <Link
        to="/api-docs"
        className={`${buttonLook({ kind: 'plain', size: 'large' })} wide:justify-self-start`}
      >
        Read the API documentation
      </Link>
    </div>
    <figure aria-label="Example API request" className="lp-rv lp-code min-w-0 rounded-sheet shadow-card">
      <p aria-hidden className="flex gap-1.5 px-5 pt-4">
        {['#ff8f85', '#f0b457', '#5fd08d'].map((color) => (
          <span key={color} className="size-2.5 rounded-full" style={{ background: color }} />
        ))}
      </p>
      <pre className="selectable wrap-anywhere whitespace-pre-wrap px-5 pt-3 pb-5 text-dense leading-relaxed">
        <code>{API_SAMPLE.request}</code>
        {'\n\n'}
        <code className="text-[#5fd08d]">{API_SAMPLE.answer}</code>
      </pre>
    </figure>
  </section>
);
