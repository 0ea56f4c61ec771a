/*
 * Answers as a KYC company that checks an Aadhaar number in steps: captcha, then OTP, then the
 * person's record. Each step hands out a random authorization, kept in one map with the value it
 * waits for, and the next call must bring both back. The last two digits of the number decide how
 * its calls end, unless the visit carries a choice. The record comes back partly encrypted, with a
 * key derived as the service derives it.
 */
import { createCipheriv, randomBytes, randomInt } from 'node:crypto';
import sharp from 'sharp';
import { valid_aadhaar } from '../contract/numbers.ts';
import { record_key } from '../service/accounts/kyc/provider.ts';
import type { Simulator } from './company.ts';
import type { Outcome } from './outcomes.ts';
import { json, type Visit } from './visit.ts';

const TOKEN = 'demo';
export const VALID_PAN = 'ABCPD1234E';

/** The first number after `from` that ends so and has a right check digit. */
export function aadhaar_ending(ending: string, from = 2_345_678_900): string {
  // The ending stays fixed while the head counts up. For "00" the candidates are 234567890000,
  // 234567890100, 234567890200 and so on, until one passes valid_aadhaar.
  let head = from;
  while (!valid_aadhaar(`${head}${ending}`)) head += 1;
  return `${head}${ending}`;
}

/**
 * These are the words for the guide; the behaviour itself sits in MANNERS, record_of and said, so
 * a new ending needs a change there too. JavaScript lists integer-like keys such as 91 before
 * "00", which is why the guide sorts the entries.
 */
const ENDINGS = {
  '00': 'succeeds',
  91: 'is refused its captcha',
  92: 'is not linked to the PAN',
  93: 'has only a year of birth, and no photo or address',
  95: 'gets no answer',
  96: 'gets an unreadable answer',
  97: 'is answered after three seconds',
};

/**
 * Endings that spoil the delivery of an answer, not its content: said still runs in full for them.
 */
const MANNERS: Record<string, Outcome> = { 95: 'silent', 96: 'rubbish', 97: 'late' };

const svg = (width: number, height: number, shapes: string) =>
  Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
    <rect width="100%" height="100%" fill="#e8edf3"/>${shapes}</svg>`);

/** Left to the browser to draw, since a server may have no fonts. */
function captcha_picture(letters: string): string {
  const text = `<text x="22" y="42" rotate="-9 7 -4 10 -6" font-family="monospace" font-size="34" letter-spacing="8">${letters}</text>`;
  return `data:image/svg+xml;base64,${svg(180, 60, text).toString('base64')}`;
}

async function record_of(aadhaar: string) {
  const sparse = aadhaar.endsWith('93');
  const person = { name: `Holder ${aadhaar.slice(-4)}`, dob: sparse ? '1990' : '15-08-1990', gender: 'F' };
  // The key depends on token and number, through the same function that the service's provider
  // code exports, so both sides get the same one. ECB takes no initialization vector, hence null.
  const cipher = createCipheriv('aes-128-ecb', record_key(TOKEN, aadhaar), null);
  const encryption = Buffer.concat([cipher.update(JSON.stringify(person)), cipher.final()]).toString(
    'base64',
  );
  // Name, date of birth and gender travel only inside the encrypted part. A number ending in 93
  // gets just these three fields, with "1990" as its date of birth.
  const always = { uid: aadhaar, mobile: 'XXXXXX4321', encryption };
  if (sparse) return always;
  const face = '<g fill="#7b8aa0"><circle cx="80" cy="75" r="38"/><circle cx="80" cy="200" r="75"/></g>';
  return {
    ...always,
    image: (
      await sharp(svg(160, 200, face))
        .jpeg()
        .toBuffer()
    ).toString('base64'),
    care: 'D/O Ramesh Joshi',
    address: {
      house: '14',
      street: 'Tilak Road',
      landmark: '',
      dist: 'Pune',
      state: 'Maharashtra',
      pincode: '411030',
    },
  };
}

const refusal = (message: string) => ({ status: false, message });

export const kyc: Simulator = (world) => {
  /** What each step value that is still open waits for. */
  const steps = new Map<string, { aadhaar: string; field: 'captcha_code' | 'otp'; wanted: string }>();

  function begin_step(aadhaar: string, field: 'captcha_code' | 'otp', wanted: string) {
    const authorization = randomBytes(16).toString('hex');
    steps.set(authorization, { aadhaar, field, wanted });
    // The expected value also goes out as a message to the Aadhaar number, so a captcha can be
    // answered without reading the picture.
    world.deliver(aadhaar, `${field === 'otp' ? 'OTP' : 'Captcha'}: ${wanted}`, 'Aadhaar');
    return { status: true, authorization };
  }

  /** A wrong answer may be tried again; the right one uses the step up. */
  function step_refusal({ fields, headers }: Visit, field: string, wrong: string) {
    const { authorization = '', aadhaar_number } = fields;
    const step = steps.get(authorization);
    // The authorization must come both as a field and as a header, and belong to this number and
    // this kind of step, so one from the captcha cannot verify an OTP. An unknown one finds no
    // step and is refused by the first comparison, before step.aadhaar is read.
    if (step?.field !== field || step.aadhaar !== aadhaar_number || headers.authorization !== authorization)
      return refusal('Invalid authorization');
    // Captcha letters are stored in capitals, so "abcde" matches "ABCDE"; digits are unaffected. A
    // missing field counts as a wrong answer.
    if (fields[field]?.toUpperCase() !== step.wanted) return refusal(wrong);
    steps.delete(authorization);
    // Null lets the ?? in said go on to the next step, while a refusal stops there.
    return null;
  }

  async function said(visit: Visit, aadhaar: string) {
    if (visit.fields.token !== TOKEN) return refusal('Invalid token');
    if (visit.choice === 'refused') return refusal('Request refused');
    switch (visit.path) {
      case 'api/pan_aadhaar_status':
        return aadhaar.endsWith('92') ? refusal('Not linked') : { status: true, message: 'Linked' };
      case 'api/aadhaar_okyc_captcha': {
        if (aadhaar.endsWith('91')) return refusal('No mobile is linked to this Aadhaar');
        // The alphabet has 17 letters, and randomInt(17) gives 0 to 16. Keep the two in step when
        // changing either.
        const letters = Array.from({ length: 5 }, () => 'ABCDEFHKMNPRTUWXY'[randomInt(17)]).join('');
        return { ...begin_step(aadhaar, 'captcha_code', letters), captcha_image: captcha_picture(letters) };
      }
      case 'api/aadhaar_okyc_otp':
        return (
          step_refusal(visit, 'captcha_code', 'Invalid captcha') ??
          begin_step(aadhaar, 'otp', String(randomInt(100_000, 1_000_000)))
        );
      case 'api/aadhaar_okyc_verify':
        return (
          step_refusal(visit, 'otp', 'Invalid OTP') ?? { status: true, results: await record_of(aadhaar) }
        );
      default:
        return refusal('Unknown operation');
    }
  }

  return {
    name: 'kyc',
    label: 'Aadhaar KYC',
    calls: {
      aadhaar_okyc_captcha: 'captcha',
      pan_aadhaar_status: 'PAN link',
      aadhaar_okyc_otp: 'send OTP',
      aadhaar_okyc_verify: 'verify OTP',
    },
    async answer(visit) {
      const aadhaar = visit.fields.aadhaar_number ?? '';
      // A choice goes before the ending: a number ending in 97 is late only when the visit has no
      // choice. A missing number becomes an empty string, which matches no ending.
      return { ...json(await said(visit, aadhaar)), manner: visit.choice ?? MANNERS[aadhaar.slice(-2)] };
    },
    guide: [
      [`PAN ${VALID_PAN}`, 'goes with every number'],
      ...Object.entries(ENDINGS)
        .sort()
        .map(([ending, outcome]) => [`Aadhaar ${aadhaar_ending(ending)}`, outcome] as const),
    ],
  };
};
