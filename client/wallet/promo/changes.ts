/*
 * Turns the administrator's actions on promo codes into server calls. Switching one code OFF runs
 * at once through `act`; the other actions go through `ask`, which puts a question first and then
 * calls `run` with what was typed. `change` makes the call in each case and returns the text to
 * report.
 */
import type { ListedPromo } from '../../../contract/promo-desk.ts';
import type { Deeds } from '../../office/useDeeds.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';

/**
 * Returns the server's message, or 'Done' if the answer is null or has none. A failed call is not
 * caught, so it reaches whoever runs the action.
 */
export const change = async (action: string, params: object = {}) =>
  (await callAdmin<{ message?: string } | null>(action, { ...params, _quiet: true }))?.message ?? 'Done';

/** What the administrator does to codes, each with its question. */
export const promoChanges = ({ act, ask, busy }: Deeds) => ({
  busy,
  // `on` is sent as text, '0' here and '1' for ON.
  switchOff: ({ id }: ListedPromo) => act(() => change('promo_toggle', { id, on: '0' })),
  switchOn: ({ id, code }: ListedPromo) =>
    ask({
      title: code,
      question: 'Enter your 4-digit PIN to switch this code ON',
      effect: 'Customers can then apply it, and its bonuses are paid into their wallets.',
      action: 'Switch ON',
      // `typed` carries the dialog's input, and spreading it puts that input into the request
      // beside the id.
      run: (typed) => change('promo_toggle', { id, on: '1', ...typed }),
    }),
  extend: ({ id, code }: ListedPromo) =>
    ask({
      title: `Extend ${code}`,
      fields: [
        { name: 'days', label: 'Add how many days to the end date? (0 = no end date)', least: 1, most: 4 },
      ],
      question: 'Enter your 4-digit PIN',
      effect: 'The days count from its end, or from now if it has none or has ended.',
      action: 'Extend',
      // The field's name, 'days', becomes the name of the request's parameter, so the two have to
      // stay the same.
      run: (typed) => change('promo_extend', { id, ...typed }),
    }),
  remove: ({ id, code }: ListedPromo) =>
    ask({
      title: code,
      question: `Delete ${code}? Enter your 4-digit PIN`,
      action: 'Delete',
      danger: true,
      run: (typed) => change('promo_delete', { id, ...typed }),
    }),
  // `running` serves only the wording of the question; the request carries no count or list of
  // codes.
  stopAll: (running: number) =>
    ask({
      title: 'Stop all',
      question: `Switch OFF all ${running} running codes now?`,
      effect: 'Scheduled codes go off too, and codes that are already applied pay nothing more.',
      action: 'Switch OFF all',
      danger: true,
      pin: false,
      // With `pin: false` and no fields there is nothing typed to pass on.
      run: () => change('promo_off_all'),
    }),
});

export type PromoChanges = ReturnType<typeof promoChanges>;
