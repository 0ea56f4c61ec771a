/**
 * Finds the code TezExchange uses for an operator. Rules are tried from the top and the first
 * match wins, so narrow patterns stand above wide ones.
 */
type Rules = Array<[name: RegExp, code: string]>;

const DTH: Rules = [
  [/airtel/, 'AD'],
  [/dish/, 'DT'],
  [/sun/, 'ST'],
  [/tata/, 'TATA'],
  [/videocon|d2h/, 'VD'],
];

/**
 * 'BSNL STV' gives 'BP' before /bsnl/ could give 'BT'; 'postpaid' ends the search with no code.
 */
const MOBILE: Rules = [
  [/postpaid/, ''],
  [/^(?=.*bsnl).*(special|stv|validity)/, 'BP'],
  [/bsnl/, 'BT'],
  [/jio/, 'JIO'],
  [/airtel/, 'AT'],
  [/\bvi\b|vodafone|idea/, 'VI'],
];

const BY_TYPE = new Map([
  ['DTH', DTH],
  ['MOBILE', MOBILE],
  ['PREPAID', MOBILE],
]);

/** What TezExchange calls one of our operators; empty when it does not sell it. */
export function tzx_code_for(operator_name: string, operator_type: string): string {
  const [name, type] = [operator_name.toLowerCase(), operator_type.trim().toUpperCase()];
  if (type.includes('GOOGLE') || name.includes('google play')) return 'GPAY';
  if (name.includes('amazon') && name.includes('gift')) return 'AMC';
  return BY_TYPE.get(type)?.find(([pattern]) => pattern.test(name))?.[1] ?? '';
}
