import { type ComponentType, lazy, Suspense, useState } from 'react';
import { LoadingBlock } from '../kit/Spinner.tsx';

type Module<Props> = { default: ComponentType<Props> };

export type Page<Props = object> = ComponentType<Props> & {
  /** Fetches the page ahead, so that it opens without waiting. */
  fetch: () => Promise<unknown>;
};

/** A screen whose module is fetched when it is first shown. */
export function page<Props extends object = object>(load: () => Promise<Module<Props>>): Page<Props> {
  let fetched: ComponentType<Props> | undefined;
  let fetching: Promise<Module<Props>> | undefined;

  const fetch = () => {
    fetching ??= load().then(
      (module) => {
        // A failed load that somebody else has dealt with comes as nothing; the error boundary must know it.
        if (!module) throw new Error('Failed to fetch dynamically imported module');
        fetched = module.default;
        return module;
      },
      (failure) => {
        fetching = undefined;
        throw failure;
      },
    );
    return fetching;
  };
  const Fetching = lazy(fetch) as unknown as ComponentType<Props>;

  // biome-ignore lint/correctness/noComponentHookFactories: made once for each module, not while drawing
  function Shown(props: Props) {
    // What is there already is drawn at once; React would first show the placeholder.
    const [Screen] = useState<ComponentType<Props>>(() => fetched ?? Fetching);
    return (
      <Suspense fallback={<LoadingBlock />}>
        <Screen {...props} />
      </Suspense>
    );
  }
  return Object.assign(Shown, { fetch });
}
