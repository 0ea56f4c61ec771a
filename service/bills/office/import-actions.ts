/*
 * Takes in the office's imports: the biller sheet, named lists and commissions. The sheet is first
 * previewed in parts without a PIN, then applied with one, starting from an offset, and both steps
 * work under the admin's id.
 */
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { out } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { input, param, param_int, raw_param } from '../../frame/input.ts';
import { mkb_comm_apply, mkb_list_save } from './other-imports.ts';
import { mkb_apply_finish, mkb_apply_part, mkb_preview_part } from './sheet-import.ts';

/** Bad rows are counted and not refused, so they come as they were sent. */
function sent(key: string): unknown[] {
  const rows = input()[key];
  return Array.isArray(rows) ? rows : [];
}

export const import_actions: Actions = {
  async mkb_import_preview() {
    // Parts count from 0, so of three parts number 2 is the last. With no count sent, part 0 is
    // the last.
    const [{ id }, part] = [await acting(), param_int('part')];
    return out(
      true,
      'Successfully',
      await mkb_preview_part(id, sent('rows'), part, part === param_int('parts', 1) - 1),
    );
  },

  async mkb_import_apply() {
    const admin = await confirmed();
    const offset = Math.max(0, param_int('offset'));
    const applied = await mkb_apply_part(admin.id, offset);
    // Absence can be judged only once all rows are applied; before that, billers further down the
    // sheet would look missing.
    if (applied.done) applied.missing = await mkb_apply_finish(admin.id, param('mark_missing') === '1');
    const { added, updated, flagged, missing } = applied;
    await admin_log(admin, 'mkb_import_apply', `rows ${offset + 1} to ${applied.next}`, {
      added,
      updated,
      flagged,
      missing,
    });
    return out(true, 'Saved.', applied);
  },

  async mkb_list_import() {
    const admin = await confirmed();
    const items = await mkb_list_save(raw_param('name'), sent('items'), param('append') === '1');
    await admin_log(admin, 'mkb_list_import', param('name'), { items });
    return out(true, 'Saved.', items);
  },

  async mkb_comm_import() {
    // Without write the import is a trial: no PIN, no log line, and the undefined admin tells
    // mkb_comm_apply not to write.
    const admin = param('write') === '1' ? await confirmed() : undefined;
    const match = await mkb_comm_apply(sent('rows'), admin !== undefined);
    if (admin) await admin_log(admin, 'mkb_comm_import', `${match.matched} billers`);
    return out(true, 'Successfully', match);
  },
};
