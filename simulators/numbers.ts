/** Who serves a mobile number: by its first digits, the longest series that fits. */
const SERIES: ReadonlyArray<readonly [digits: string, operator: string, code: string]> = [
  ['62', 'Jio', '11'],
  ['63', 'Jio', '11'],
  ['70', 'Airtel', '2'],
  ['79', 'Jio', '11'],
  ['89', 'Jio', '11'],
  ['90', 'Airtel', '2'],
  ['91', 'Vi', '23'],
  ['94', 'BSNL', '4'],
  // Some numbers come back with their code only.
  ['95', 'null', '23'],
  ['983', 'Vi', '23'],
  ['987', 'Jio', '11'],
  ['6', 'Jio', '11'],
  ['7', 'Vi', '23'],
  ['8', 'Airtel', '2'],
  ['9', 'Airtel', '2'],
];

const CIRCLES: ReadonlyArray<readonly [name: string, code: string]> = [
  ['Bihar', '52'],
  ['Delhi', '10'],
  ['Maharashtra', '90'],
  ['Karnataka', '06'],
  ['Tamil Nadu', '94'],
  ['West Bengal', '51'],
  ['UP East', '54'],
  ['Gujarat', '98'],
  ['Rajasthan', '70'],
  ['Assam', '56'],
];

export function mobile_series(number: string) {
  const series = SERIES.filter(([digits]) => number.startsWith(digits)).sort(
    ([a], [b]) => b.length - a.length,
  )[0];
  if (!/^\d{10}$/.test(number) || !series) return undefined;
  const [circle, circle_code] = CIRCLES[Number(number[4])]!;
  return { operator: series[1], code: series[2], circle, circle_code };
}

/** DTH customer ids look different at every company; a mobile number may be registered at any. */
const DTH_FORMS: ReadonlyArray<readonly [form: RegExp, operator: string, code: string]> = [
  [/^3\d{9}$/, 'Airtel DTH', '24'],
  [/^0\d{10}$/, 'Dish TV', '25'],
  [/^[14]\d{10}$/, 'Sun Direct', '27'],
  [/^[16-9]\d{9}$/, 'Tata Sky', '28'],
  [/^\d{8,9}$/, 'Videocon', '29'],
];

export function dth_series(number: string) {
  const found = DTH_FORMS.find(([form]) => form.test(number));
  return found && { operator: found[1], code: found[2] };
}
