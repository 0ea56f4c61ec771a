/** What an older portal on the same database made and writes into. All other tables are ours alone. */
const SHARED = new Set(
  `loginusers kyc_users complaint downloads settings plans paymentreq totalbalance banklist recharges operator_code
   apis api_operator api sms_templates sms_apis notification_api ekycpancard findpan pancard couponreq api_ip`.split(
    /\s+/,
  ),
);

export const is_shared = (table: string): boolean => SHARED.has(table);
