export const EASY_PIN = 'Everybody would guess this PIN. Choose another one.';

/** What a thief tries first. We give none of these and our form takes none, but other programs may still set one. */
export const is_easy_pin = (pin: string): boolean => pin === '1234' || /^(\d)\1{3}$/.test(pin);
