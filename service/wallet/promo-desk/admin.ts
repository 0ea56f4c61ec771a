import type { Actions } from '../../frame/endpoint.ts';
import { promo_delete, promo_extend, promo_off_all, promo_save, promo_toggle } from './changes.ts';
import { promo_list, promo_options, promo_test } from './lists.ts';
import { promo_report } from './report.ts';

/** The console's actions about promotion codes. */
export const promo_admin: Actions = {
  promo_delete,
  promo_extend,
  promo_list,
  promo_off_all,
  promo_options,
  promo_report,
  promo_save,
  promo_test,
  promo_toggle,
};
