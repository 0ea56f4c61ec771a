import { ApiException } from './errors.ts';

/**
 * So many requests are answered at a time. When there are more, whoever has his share of them already is refused: those
 * that wait hold a connection of the front server each, which has only so many for everybody. Gives the end of a request.
 */
export function limited_crowd(most: number) {
  const by_network = new Map<string, number>();
  let all = 0;

  return (network: string): (() => void) => {
    const his = by_network.get(network) ?? 0;
    if (all >= most && his >= all / by_network.size)
      throw new ApiException('Too much is asked at the moment. Please try again.', 'BUSY', 503);
    all++;
    by_network.set(network, his + 1);
    return () => {
      all--;
      const left = by_network.get(network)! - 1;
      if (left > 0) by_network.set(network, left);
      else by_network.delete(network);
    };
  };
}
