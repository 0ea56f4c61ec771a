import { first_capital } from '../../contract/text.ts';

/** "customer_name" reads "Customer name", "panStatus" reads "Pan Status". */
export function keyToWords(key: string): string {
  const words = key
    .replace(/([a-z])([A-Z])/g, '$1 $2')
    .replace(/[_.]+/g, ' ')
    .replace(/\s+/g, ' ');
  return first_capital(words.trim());
}

/** An answer of any shape as a list of labels and values. What lies deeper than four objects is left out. */
export function flattenJson(value: unknown, prefix = '', depth = 0): [label: string, value: string][] {
  if (value === null || value === undefined || value === '') return [];
  if (Array.isArray(value)) {
    return value.flatMap((element, at): [string, string][] => {
      if (typeof element === 'object' && element !== null) {
        return flattenJson(element, `${prefix} ${at + 1}`, depth + 1);
      }
      if (element === '' || element === null || element === undefined) return [];
      return [[keyToWords(prefix || 'Item'), String(element)]];
    });
  }
  if (typeof value === 'object') {
    return Object.entries(value).flatMap(([key, inner]): [string, string][] => {
      const plain = typeof inner !== 'object' || inner === null;
      if (!prefix && plain && /^(status|state)$/i.test(key))
        return [[keyToWords(key), String(inner ?? null)]];
      return depth <= 3 ? flattenJson(inner, prefix ? `${prefix} ${key}` : key, depth + 1) : [];
    });
  }
  return [[keyToWords(prefix), String(value)]];
}
