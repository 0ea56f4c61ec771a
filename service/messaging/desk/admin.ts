import type { Actions } from '../../frame/endpoint.ts';
import { banner_delete, banner_upload, banners } from './banners.ts';
import { notif_audience, notif_delete, notif_list, notif_options, notif_send } from './broadcasts.ts';
import { bulk_mail, mail_audience } from './bulk-mail.ts';
import { msg_log, sms_chain, sms_chain_save, sms_pns_balance, sms_test } from './chain.ts';
import { download_add, download_delete, downloads_list } from './downloads.ts';
import { notice_get, notice_save, push_send } from './notice.ts';
import { complaint_reply, complaints } from './queries.ts';

/** What the office tells its members, and how it gets to them. Staff can only answer queries. */
export const messaging_admin: Actions = {
  banner_delete,
  banner_upload,
  banners,
  bulk_mail,
  complaint_reply,
  complaints,
  download_add,
  download_delete,
  downloads_list,
  mail_audience,
  msg_log,
  notice_get,
  notice_save,
  notif_audience,
  notif_delete,
  notif_list,
  notif_options,
  notif_send,
  push_send,
  sms_chain,
  sms_chain_save,
  sms_pns_balance,
  sms_test,
};
