import type { ReactNode } from 'react';
import { ErrorState } from './ErrorState.tsx';
import { isAwaited, type Loaded as State } from './loads.ts';
import { ErrorBox } from './MessageBox.tsx';
import { LoadingBlock } from './Spinner.tsx';

interface Props<T> {
  /** What `useLoad` gave. */
  of: State<T> & { reload: () => unknown; stale?: boolean };
  /** In the shape of what will come. */
  waiting?: ReactNode;
  children: (data: T) => ReactNode;
}

/** A loaded thing in all its states: waiting, failed with a way to try again, there, and there but not refreshed. */
export function Loaded<T>({ of, waiting = <LoadingBlock />, children }: Props<T>) {
  if (of.data === null && of.error) return <ErrorState msg={of.error} onRetry={of.reload} />;
  if (isAwaited(of)) return waiting;
  return (
    <>
      <ErrorBox msg={of.error} />
      <div inert={of.stale} className={of.stale ? 'contents *:opacity-50' : 'contents'}>
        {children(of.data as T)}
      </div>
    </>
  );
}
