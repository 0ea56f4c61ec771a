// What a thief tries first. Nobody may choose it; what only looks weak is anybody's own choice.

export const EASY_PASSWORD = 'Everybody would guess this password. Choose another one.';
export const EASY_PIN = 'Everybody would guess this PIN. Choose another one.';

/** What others know of the account's owner, as far as whoever asks knows it. */
export type KnownOfOwner = {
  username?: string;
  mobile_no?: string | null;
  email_id?: string | null;
  owner_name?: string;
  shop_name?: string;
  /** In any order of day, month and year, or the year alone. */
  dob?: unknown;
};

const ROWS = ['01234567890', '09876543210', 'abcdefghijklmnopqrstuvwxyz', 'qwertyuiop'];

const is_row = (text: string): boolean => /^(.)\1+$/.test(text) || ROWS.some((row) => row.includes(text));

const PINS = '0786 1010 1122 1212 1313 1947 2000 2020 2580 6969'.split(' ');

export function is_easy_pin(pin: string, { mobile_no, dob }: KnownOfOwner): boolean {
  const mobile = mobile_no ?? '';
  const born = String(dob ?? '').match(/\d+/g) ?? [];
  const [one = '', other = ''] = born.filter((part) => part.length === 2);
  const own = [mobile.slice(0, 4), mobile.slice(-4), ...born, one + other, other + one];
  return is_row(pin) || PINS.includes(pin) || own.includes(pin);
}

const WORDS = `password passw0rd pass admin welcome india bharat iloveyou krishna sairam omsairam jaimatadi
  kavro recharge retailer distributor 123123 11223344 11112222 1q2w3e4r`.split(/\s+/);

const plain = (text: string): string => text.toLowerCase().replace(/[^\p{L}\p{M}\p{N}]/gu, '');

/** Such a word alone, or with "123" or the like behind it, however it is written: "Ramesh@123". */
export function is_easy_password(password: string, owner: KnownOfOwner): boolean {
  const { username = '', mobile_no, email_id, owner_name = '', shop_name = '' } = owner;
  const mobile = mobile_no ?? '';
  const names = [owner_name, shop_name, ...owner_name.split(' '), ...shop_name.split(' ')];
  const own = [username, mobile, `0${mobile}`, `91${mobile}`, email_id?.split('@')[0] ?? '', ...names];
  const easy = [...WORDS, ...own.map(plain)];
  const letters = plain(password);
  // What is mostly other signs is not known by its few letters.
  const text = letters.length < 6 ? password : letters;
  const word = text.replace(/12?3?4?5?6?7?8?9?0?$/, '');
  return [text, word].some((one) => is_row(one) || easy.includes(one));
}
