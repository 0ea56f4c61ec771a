import { readdirSync } from 'node:fs';
import sharp from 'sharp';
import { KYC_PICTURES } from '../contract/kyc.ts';
import { data_file } from '../service/frame/config.ts';
import type { World } from './world.ts';

const blank = sharp({ create: { width: 320, height: 200, channels: 3, background: '#9db4d0' } });
export const [JPEG, PNG] = [await blank.clone().jpeg().toBuffer(), await blank.clone().png().toBuffer()];

/** Some kilobytes that take hundreds of megabytes to open. */
export const TOO_LARGE = await sharp({
  create: { width: 8000, height: 7000, channels: 3, background: '#9db4d0' },
})
  .png()
  .toBuffer();

/** The newest captcha or code that the provider made for an Aadhaar number. */
export const told_to = async (world: World, aadhaar: string): Promise<string> =>
  (await world.messages(aadhaar))[0]!.text.split(': ')[1]!;

/** The files that an account has on disk. */
export function papers_of({ id }: { id: number }): string[] {
  try {
    return readdirSync(data_file('kyc')).filter((name) => name.slice(2).startsWith(`${id}_`));
  } catch {
    return [];
  }
}

export const FOUR_PICTURES = Object.fromEntries(KYC_PICTURES.map((key) => [key, new File([JPEG], 'a.JPG')]));
