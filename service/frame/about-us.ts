// What the companies behind us say about our account there, and not about what we asked.

const KEYS = '(?:api|token|secret|credentials?|client(?! number)|merchant|username|user name|password|ip)';
const OUR_ACCESS = new RegExp(
  `unauthori[sz]ed|white ?list|too many (?:requests|hits|calls)|rate limit|\\bstatus\\b.{0,20}\\bafter \\d|` +
    `\\bip\\b.{0,60}\\b(?:mismatch|not (?:registered|authori[sz]ed|matched))\\b|` +
    `\\b(?:invalid|wrong|expired|missing|inactive)\\b.{0,60}\\b${KEYS}\\b|` +
    `\\b${KEYS}\\b.{0,60}\\b(?:invalid|wrong|expired|not allowed|denied)\\b(?! (?:\\w+ )?(?:number|amount))`,
  'i',
);

/** Whether a company turns us away: its "failed" is then about our key, address or haste, and nothing that we asked. */
export const turns_us_away = (said: string): boolean => OUR_ACCESS.test(said);

const TROUBLE = new RegExp(
  'technical|\\binternal\\b|\\btry (?:again|after)|come back|\\blater\\b|temporar|unavailable|maintenance|timed?[ -]?out|' +
    '\\bbusy\\b|went wrong|authenti|authori[sz]|\\b(?:bad|invalid) (?:request|user|member)\\b|' +
    '\\b(?:system|server|database|access|permission|session|log ?in|ip|pin|hash|signature|checksum|parameters?)\\b',
  'i',
);

/** Many give advice with it: "Operator down, please try later" is no trouble of theirs. */
const REASON = new RegExp(
  '\\b(?:operator|biller|circle|subscriber|consumer|customer(?! (?:care|support|service)))\\b|' +
    '\\b(?:amount|plan|denomination|balance|refunded|reversed)\\b|' +
    '\\b(?:this|mobile|same|duplicate|invalid|wrong|valid) (?:\\w+ )?(?:number|recharge)\\b(?! or\\b)|' +
    '\\bnumber (?:is |was )?(?:not|inactive|barred|temporar)|' +
    '\\b(?:recharge|transaction|txn) (?:(?:request|has|been|is|was) )*(?:failed|declined|rejected)\\b',
  'i',
);

/**
 * Whether a company says that something does not work there now, or in our question, which keeps it from telling us about
 * an order as well. Not when it gives the reason why a sale failed.
 */
export const is_in_trouble = (said: string, http = 200): boolean =>
  (http >= 400 || TROUBLE.test(said)) && !REASON.test(said);

const IT = '(?:order|record|transaction|txn|recharge|request|req|reference|id provided)';
const NO_SUCH = new RegExp(
  `\\b${IT} ?(?:id|details?)? (?:is )?(?:not found|(?:does |do )?not exists?|doesn.t exist)|` +
    `\\b(?:no such|unknown) ${IT}\\b|\\bno (?:record|transaction|data)s? (?:found|available)|` +
    `\\binvalid ${IT} ?id\\b|^(?:(?:data|details|id) not (?:found|available)|not found)\\W*$`,
  'i',
);

/** Whether a company knows no such order. Of one that it has taken before, this says that our account there is another. */
export const knows_no_order = (said: string): boolean => NO_SUCH.test(said);

/** The same, or what our balance there is, or the line between us. */
export const is_about_us = (said: string): boolean =>
  turns_us_away(said) ||
  /insufficient|balance is low|\b(low|enough) balance|curl error|json response/i.test(said);

/** Why a company refuses, as shops read it: of "insufficient balance" they would think that their wallet is empty. */
export const companys_reason = (said: string): string =>
  is_about_us(said) ? 'The service is not available right now.' : said;
