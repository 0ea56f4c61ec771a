export const EASY_PIN = 'Everybody would guess this PIN. Choose another one.';

/** What a thief tries first. We give and offer none of these, but whoever insists may have one. */
export const is_easy_pin = (pin: string): boolean => pin === '1234' || /^(\d)\1{3}$/.test(pin);
