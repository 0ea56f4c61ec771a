import { ApiException } from './errors.ts';

/**
 * So many requests are answered at a time. When there are more, whoever has his share of them already is refused: those
 * that wait hold a connection of the front server each, which has only so many for everybody. Gives the end of a request.
 */
export function limited_crowd(most: number) {
  const by_caller = new Map<string, number>();
  let all = 0;

  function enter(caller: string): () => void {
    const his = by_caller.get(caller) ?? 0;
    if (all >= most && his >= all / by_caller.size)
      throw new ApiException('Too many people are using this now. Please try again.', 'BUSY', 503);
    all++;
    by_caller.set(caller, his + 1);
    return () => {
      all--;
      const left = by_caller.get(caller)! - 1;
      if (left > 0) by_caller.set(caller, left);
      else by_caller.delete(caller);
    };
  }
  return { enter, size: () => all };
}
