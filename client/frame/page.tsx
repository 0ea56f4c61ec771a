import { type ComponentType, useLayoutEffect, useState } from 'react';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { fetchScreen, type Load, screenOf } from './modules.ts';

/** The pages that are being waited for. */
const arriving = new Set<Promise<void>>();

/** Waits until the pages on the screen are drawn. One may bring another inside it. */
export async function pagesDrawn() {
  while (arriving.size > 0) {
    await Promise.all(arriving);
    await new Promise((drawn) => setTimeout(drawn, 20));
  }
}

/** Whether the screen's file has arrived; `failure` when it cannot be had. */
function useArrival<Props>(load: Load<Props>, waiting?: Set<Promise<void>>) {
  const [state, setState] = useState<{ failure?: unknown }>({});
  useLayoutEffect(() => {
    if (screenOf(load)) return;
    const arrival = fetchScreen(load).then(
      () => setState({}),
      (failure) => setState({ failure }),
    );
    waiting?.add(arrival);
    void arrival.then(() => waiting?.delete(arrival));
  }, [load, waiting]);
  return { Screen: screenOf(load), ...state };
}

/**
 * A screen whose file is fetched when it is first shown. React's own `lazy` keeps its placeholder for 300 ms even
 * when the file is there after 20.
 */
export function page<Props extends object = object>(load: Load<Props>): ComponentType<Props> {
  // biome-ignore lint/correctness/noComponentHookFactories: made once for each file, not while drawing
  return function Page(props: Props) {
    const { Screen, ...lost } = useArrival(load, arriving);
    if ('failure' in lost) throw lost.failure;
    if (Screen) return <Screen {...props} />;
    return (
      <div className="animate-[rise_200ms_150ms_backwards]">
        <LoadingBlock />
      </div>
    );
  };
}

const overlays = new Set<() => Promise<void>>();

/** After the first page: who then opens one does not wait for it. */
export function fetchOverlays() {
  for (const fetch of overlays) void fetch();
}

/** The same for what lies over a page at times, like a dialog. Nothing holds its place, and the page stands without it. */
export function overlay<Props extends object = object>(load: Load<Props>): ComponentType<Props> {
  overlays.add(() => fetchScreen(load));
  // biome-ignore lint/correctness/noComponentHookFactories: made once for each file, not while drawing
  return function Overlay(props: Props) {
    const { Screen } = useArrival(load);
    return Screen && <Screen {...props} />;
  };
}
