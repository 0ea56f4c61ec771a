const MOBILE = /^[6-9]\d{9}$/;
const EMAIL = /^[^\s@"<>]{1,64}@[a-z0-9-]+(\.[a-z0-9-]+)+$/;

export const is_mobile = (text: string): boolean => MOBILE.test(text);
export const is_email = (text: string): boolean => EMAIL.test(text) && text.length <= 254;
export const is_contact = (mobile: string, email: string): boolean => is_mobile(mobile) && is_email(email);
