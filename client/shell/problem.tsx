/*
 * Replaces the app with a full-screen explanation and a single button once something below the
 * boundary throws while rendering. The boundary stores the failure, reports it through onLostPage
 * and words the page differently when the code of a page could not be loaded. Its button starts
 * updateNow, and since no code here clears the failure, the children do not return without a
 * reload.
 */
import { CircleCheck, FileX2, RefreshCw, WifiOff } from 'lucide-react';
import { Component, type ReactNode, useEffect, useId, useRef, useState } from 'react';
import { isPageLoadError, onLostPage, updateNow } from '../frame/updates.ts';
import { Button } from '../kit/Button.tsx';

interface Props {
  /**
   * Chooses the icon only; the words come from the caller.
   */
  kind: 'net' | 'crash';
  title: string;
  text: string;
  /**
   * Each tip serves as its own React key, so the tips must differ from one another.
   */
  tips: string[];
  /** What exactly happened, for whoever is asked for help. */
  detail?: string;
  action: string;
  /**
   * Returns nothing to wait for, which is why the busy state ends by time and not by result.
   */
  onAction: () => void;
}

/** Stands in for the whole app when there is nothing else to show. */
function ProblemPage({ kind, title, text, tips, detail, action, onAction }: Props) {
  const heading = useId();
  const button = useRef<HTMLButtonElement>(null);
  const [busy, setBusy] = useState(false);
  const Icon = kind === 'net' ? WifiOff : FileX2;

  // Moves the focus into the dialog once, when it appears, so that the keyboard and screen readers
  // start at the only action.
  useEffect(() => button.current?.focus(), []);
  // Frees the button after 2.5 seconds, so it can be pressed again if the action did not take the
  // page away. The cleanup stops the timer when the page goes first.
  useEffect(() => {
    if (!busy) return;
    const timer = setTimeout(() => setBusy(false), 2_500);
    return () => clearTimeout(timer);
  }, [busy]);

  return (
    <div
      role="alertdialog"
      aria-modal="true"
      aria-labelledby={heading}
      className="fixed inset-0 z-sheet overflow-y-auto bg-page"
    >
      <div className="mx-auto grid min-h-full max-w-[420px] content-center justify-items-center gap-4 px-5 py-8 text-center">
        <span className="grid size-24 place-items-center rounded-full bg-brand-tint text-brand">
          <Icon aria-hidden className="size-11" strokeWidth={1.6} />
        </span>
        <div>
          <h1 id={heading} className="font-semibold text-2xl text-balance">
            {title}
          </h1>
          <p className="mt-1.5 text-soft text-pretty">{text}</p>
        </div>
        <div className="w-full rounded-card bg-card p-4 text-left shadow-card">
          <ul className="grid gap-2.5">
            {tips.map((tip) => (
              <li key={tip} className="flex gap-2.5">
                <CircleCheck aria-hidden className="mt-0.5 size-5 shrink-0 text-brand" />
                {tip}
              </li>
            ))}
          </ul>
          {detail && (
            <p className="selectable mt-3 border-line border-t pt-3 text-faint text-sm">Problem: {detail}</p>
          )}
        </div>
        <Button
          ref={button}
          size="large"
          full
          icon={RefreshCw}
          busy={busy}
          onClick={() => {
            setBusy(true);
            onAction();
          }}
        >
          {action}
        </Button>
        <p className="text-dense text-soft">
          If a payment was in progress, check History before paying again.
        </p>
      </div>
    </div>
  );
}

/** Catches what a page throws while it is drawn. Only a reload leaves this state. */
export class ErrorBoundary extends Component<{ children: ReactNode }, { failure?: { error: unknown } }> {
  /**
   * The error sits inside an object because anything can be thrown, even undefined or null; the
   * presence of the wrapper marks the failure, not the value in it.
   */
  override state: { failure?: { error: unknown } } = {};

  /**
   * React calls this during rendering, where side effects do not belong; the report is left to
   * componentDidCatch, which runs after the fallback is on the page.
   */
  static getDerivedStateFromError(error: unknown) {
    return { failure: { error } };
  }

  override componentDidCatch(error: unknown) {
    onLostPage(error);
  }

  override render() {
    const { failure } = this.state;
    if (!failure) return this.props.children;
    const { error } = failure;
    // A page that failed to load points to a new build or a lost connection, so it gets other
    // words than a page that broke while running.
    const notLoaded = isPageLoadError(error);
    return (
      <ProblemPage
        kind="crash"
        title={notLoaded ? 'This page did not load' : 'Something went wrong'}
        text={
          notLoaded
            ? 'A new version may be ready, or the internet dropped while loading.'
            : 'The page stopped working. Refreshing usually fixes it.'
        }
        tips={['Check that your internet is working', 'Tap the button to load the newest version']}
        detail={problemWords(error)}
        action="Refresh"
        onAction={() => void updateNow()}
      />
    );
  }
}

/**
 * Takes the message if there is one, otherwise the thrown value as text, so a thrown null reads
 * 'null' and an Error with an empty message reads 'Error'. The cut at 160 characters keeps a long
 * message from filling the card.
 */
const problemWords = (error: unknown) =>
  String((error as { message?: unknown } | null | undefined)?.message || error).slice(0, 160);
