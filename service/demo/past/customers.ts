/*
 * Makes up the applicants and pictures that the demo's errands send in. One running count, kept by
 * whoever called customers(), picks each name, birth date and mobile number without chance, so the
 * same order of calls gives the same people. An ending given by the caller replaces the last two
 * digits and goes into both the mobile and the Aadhaar number. The pictures are SVG shapes drawn
 * to JPEG in memory.
 */
import sharp from 'sharp';
import { aadhaar_ending } from '../../../simulators/kyc.ts';
import { pan_of } from '../../../simulators/pan-numbers.ts';

/** Women and men in turn. */
const FIRST_NAMES = 'Asha Nitin Rekha Vijay Salma Amol Priya Yusuf Geeta Sachin Anjali Mahesh'.split(' ');
/**
 * Eleven last names against twelve first names, so a full name comes back only after 132
 * customers.
 */
const LAST_NAMES = 'Patil Shinde Khan Joshi Kamble Chavan Sawant Naik Gupta Thorat Mane'.split(' ');
const MOBILE_SERIES = ['9822', '9767', '8805', '7038', '9403', '9158', '7720'];

/** Gives a new person each time. The ending of his numbers asks the companies for an outcome; without one, all goes well. */
export function customers() {
  let count = 0;
  return (ending?: string) => {
    count += 1;
    // Without an ending the digits stay between 10 and 89, below the nineties with which the diary
    // asks for outcomes: count 1 gives 47.
    const last_two = ending ?? String(10 + ((count * 37) % 80));
    // From 1000 to 9999, so it is four digits wide and the mobile has ten: the first customer gets
    // 9767, 7173 and 47.
    const middle = 1000 + ((count * 6173) % 9000);
    // The list of first names has an even length, so an odd count lands on a man's name and agrees
    // with the gender below.
    const [first_name, last_name] = [in_turn(FIRST_NAMES, count), in_turn(LAST_NAMES, count)];
    const aadhaar = aadhaar_ending(last_two, 4_000_000_000 + count * 7_654_321);
    return {
      count,
      first_name,
      last_name,
      name: `${first_name} ${last_name}`,
      gender: count % 2 ? 'Male' : 'Female',
      born: `${1975 + (count % 28)}-0${1 + (count % 9)}-${10 + (count % 18)}`,
      mobile: `${in_turn(MOBILE_SERIES, count)}${middle}${last_two}`,
      email: `${first_name}.${last_name}@example.in`.toLowerCase(),
      aadhaar,
      pan: pan_of(aadhaar),
    };
  };
}

/**
 * Starts again from the front when the count passes the end. Count 1 takes the second choice, and
 * the list must not be empty.
 */
export const in_turn = <T>(choices: readonly T[], count: number): T => choices[count % choices.length]!;

/** "31/01/1990" */
export const day_first = (day: string): string => day.split('-').reverse().join('/');

const HEAD = '<circle cx="100" cy="90" r="45"/><ellipse cx="100" cy="215" rx="80" ry="70"/>';
const LINES = '<path d="M210 70h170M210 110h130M210 150h150" stroke="#64748b" stroke-width="14"/>';
const STROKE = 'M30 130q40-120 60-60t-10 70q60-110 80-40t50-10 50 0 110-20';

const DRAWINGS = {
  face: [200, HEAD],
  card: [420, HEAD + LINES],
  signature: [400, `<path d="${STROKE}" fill="none" stroke="#1e293b" stroke-width="5"/>`],
} as const;

/** A JPEG in place of a photo. */
export function picture_of(what: keyof typeof DRAWINGS): Promise<Buffer> {
  const [width, shapes] = DRAWINGS[what];
  const drawing = `<svg width="${width}" height="200" fill="#64748b">${shapes}</svg>`;
  // JPEG knows no transparency, so the drawing is laid on a light ground first.
  return sharp(Buffer.from(drawing)).flatten({ background: '#f1f5f9' }).jpeg().toBuffer();
}
