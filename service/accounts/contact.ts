import { is_email } from '../messaging/mail.ts';

export const is_mobile = (text: string): boolean => /^[6-9]\d{9}$/.test(text);

export const is_contact = (mobile: string, email: string): boolean => is_mobile(mobile) && is_email(email);
