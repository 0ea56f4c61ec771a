import { client_ip, network_of } from '../../frame/request.ts';

/** How many may be served at once, so that they never keep all threads from an owner. */
let free = 2;

/** By network, the next one to have its turn first. */
const waiting = new Map<string, (() => void)[]>();

function next(): void {
  const [first] = waiting;
  if (!first) {
    free++;
    return;
  }
  const [network, line] = first;
  waiting.delete(network);
  line.shift()?.();
  if (line.length > 0) waiting.set(network, line);
}

/**
 * Does what strangers ask for and takes long. Each network has its turn: whoever comes alone waits for one of each other
 * network, not for the thousands that one of them has sent.
 */
export async function in_line<T>(work: () => Promise<T>): Promise<T> {
  if (free > 0) free--;
  else
    await new Promise<void>((go) => {
      const network = network_of(client_ip(), 3);
      const line = waiting.get(network);
      if (line) line.push(go);
      else waiting.set(network, [go]);
    });
  try {
    return await work();
  } finally {
    next();
  }
}
