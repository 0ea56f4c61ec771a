// The numbers by which people and places are known in India.

export const is_mobile = (text: string): boolean => /^[6-9]\d{9}$/.test(text);

/** The tax number, such as ABCDE1234F. */
export const is_pan = (text: string): boolean => /^[A-Z]{5}\d{4}[A-Z]$/.test(text);

export const is_pin_code = (text: string): boolean => /^\d{6}$/.test(text);
