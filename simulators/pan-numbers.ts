import { createHash, randomInt } from 'node:crypto';

/** A PAN that can exist, always the same for the same person. */
export function pan_of(person: string): string {
  const chance = createHash('sha256').update(person).digest();
  const letter = (at: number) => String.fromCharCode(65 + (chance[at]! % 26));
  return `${letter(0)}${letter(1)}${letter(2)}P${letter(3)}${1000 + (chance.readUInt16BE(4) % 9000)}${letter(6)}`;
}

/** Fifteen digits that tracking will find. */
export const new_acknowledgement = (): string => `88${randomInt(1e10, 1e11)}${randomInt(10, 90)}`;

export const is_tracked = (acknowledgement: string): boolean => !acknowledgement.endsWith('91');
