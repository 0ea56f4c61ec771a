import { ApiException } from '../frame/answer.ts';
import { is_email } from '../messaging/mail.ts';

export const is_mobile = (text: string): boolean => /^[6-9]\d{9}$/.test(text);

export const is_contact = (mobile: string, email: string): boolean => is_mobile(mobile) && is_email(email);

export const contact_taken = (): ApiException =>
  new ApiException('Mobile number or email already used by another account.', 'DUPLICATE');
