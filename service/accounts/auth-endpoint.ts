import type { Actions } from '../frame/endpoint.ts';
import { mobile_check } from './registration/mobile-check.ts';
import { places } from './registration/places.ts';
import { registration } from './registration/register.ts';
import { forgotten_password } from './sign-in/forgotten-password.ts';
import { own_sign_ins } from './sign-in/own-sign-ins.ts';
import { sign_in } from './sign-in/sign-in.ts';

/** Everything about coming in: members and administrators use the same actions. */
export const auth_actions: Actions = {
  ...sign_in,
  ...own_sign_ins,
  ...places,
  ...mobile_check,
  ...registration,
  ...forgotten_password,
};
