export const is_https = (link: string): boolean => /^https:\/\/\S{4,280}$/i.test(link);

/** What a tap on a message or banner may open: nothing, a page of the app, or an https address. */
export const notify_link_ok = (link: string): boolean =>
  link === '' || /^\/[\w/?=&.%-]{0,200}$/.test(link) || is_https(link);

export const BAD_LINK = 'The link must be a page of the app (like /user/wallet) or an https:// address.';
export const BAD_PICTURE = 'The picture must be an https:// address.';
