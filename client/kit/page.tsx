import { type ComponentType, type ReactNode, useLayoutEffect, useState } from 'react';
import { arriving, fetchScreen, type Load, screenOf } from '../frame/modules.ts';
import { LoadingBlock } from './Spinner.tsx';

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

/** Two addresses of one file are one page: between them it keeps its state. */
export function routesOf(
  pages: Record<string, Load>,
  draw = (_path: string, Screen: ComponentType): ReactNode => <Screen />,
) {
  const screens = new Map([...new Set(Object.values(pages))].map((load) => [load, page(load)]));
  return Object.entries(pages).map(([path, load]) => ({ path, element: draw(path, screens.get(load)!) }));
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
