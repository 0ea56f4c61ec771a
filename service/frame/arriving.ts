import { ApiException } from './errors.ts';

/** Who is sending. Until he has shown a session, he is his network, and no member. */
export type Sender = { name: string; is_member: boolean };

/** A body, and how much of it has come. */
type Arriving = { bytes: Buffer; size: number; by: () => Sender };

/** Nobody honest sends more than some kilobytes before he is signed in, and a member's papers have megabytes. */
const STRANGERS_WEIGH = 50;

const most = <T>(all: Iterable<T>, measure: (one: T) => number): T =>
  [...all].reduce((first, next) => (measure(next) > measure(first) ? next : first));

/**
 * Memory for the bodies of requests while they are being sent, for which a slow line needs minutes. Nobody waits until
 * others have sent theirs: when there is no room for all, whoever takes the most of it is refused, with his largest. What
 * strangers send weighs more.
 */
export function room_for_bodies(most_bytes: number) {
  const arriving = new Set<Arriving>();
  let taken = 0;

  function leave(body: Arriving): void {
    if (arriving.delete(body)) taken -= body.size;
    body.bytes = Buffer.alloc(0);
  }

  function greediest(): Arriving {
    const by_sender = Map.groupBy(arriving, ({ by }) => by().name);
    const weight = (bodies: Arriving[]) =>
      bodies.reduce((sum, { size }) => sum + size, 0) * (bodies[0]!.by().is_member ? 1 : STRANGERS_WEIGH);
    return most(most(by_sender.values(), weight), ({ size }) => size);
  }

  return (by: () => Sender) => {
    const body: Arriving = { bytes: Buffer.alloc(0), size: 0, by };
    arriving.add(body);

    function so_far(): Buffer {
      if (!arriving.has(body))
        throw new ApiException('Too much is being sent at the moment. Please try again.', 'BUSY', 503);
      return body.bytes.subarray(0, body.size);
    }

    function expect(size: number): void {
      const larger = Buffer.allocUnsafeSlow(size);
      so_far().copy(larger);
      body.bytes = larger;
    }

    function add(part: Buffer): void {
      const size = so_far().length + part.length;
      // Copied, since a thousand parts of one byte take much more than a kilobyte.
      if (size > body.bytes.length) expect(2 * size);
      part.copy(body.bytes, body.size);
      body.size = size;
      taken += part.length;
      while (taken > most_bytes) leave(greediest());
    }

    return { so_far, expect, add, end: () => leave(body) };
  };
}
