import { type ComponentType, useEffect, useState } from 'react';
import { LoadingBlock } from '../kit/Spinner.tsx';

type Module<Props> = { default: ComponentType<Props> };

export type Page<Props = object> = ComponentType<Props> & {
  /** Fetches the page ahead, so that it opens without waiting. */
  fetch: () => Promise<unknown>;
};

/** The pages that are being waited for. */
const arriving = new Set<Promise<void>>();

/** Waits until the pages on the screen are drawn. One may bring another inside it. */
export async function pagesDrawn() {
  do {
    await Promise.all(arriving);
    await new Promise((drawn) => setTimeout(drawn, 20));
  } while (arriving.size > 0);
}

/**
 * A screen whose module is fetched when it is first shown. React's own `lazy` keeps its placeholder for 300 ms even
 * when the module is there after 20.
 */
export function page<Props extends object = object>(load: () => Promise<Module<Props>>): Page<Props> {
  let Screen: ComponentType<Props> | undefined;
  let fetching: Promise<void> | undefined;

  const fetch = () => {
    fetching ??= load()
      .then((module) => {
        // A failed load that the update watcher has dealt with comes as nothing; the error boundary must know it.
        if (!module) throw new Error('Failed to fetch dynamically imported module');
        Screen = module.default;
      })
      .catch((failure) => {
        fetching = undefined;
        throw failure;
      });
    return fetching;
  };

  // biome-ignore lint/correctness/noComponentHookFactories: made once for each module, not while drawing
  function Shown(props: Props) {
    const [state, setState] = useState<{ failure?: unknown }>({});
    useEffect(() => {
      if (Screen) return;
      const arrival = fetch().then(
        () => setState({}),
        (failure) => setState({ failure }),
      );
      arriving.add(arrival);
      void arrival.then(() => arriving.delete(arrival));
    }, []);
    if ('failure' in state) throw state.failure;
    if (Screen) return <Screen {...props} />;
    return (
      <div className="animate-[rise_200ms_150ms_backwards]">
        <LoadingBlock />
      </div>
    );
  }
  return Object.assign(Shown, { fetch });
}
