const GROUPS: ReadonlyArray<readonly [string, RegExp]> = [
  ['Recharge', /airtel|jio|vodafone|idea|bsnl|mtnl|dth|tata|dish|sun|videocon|recharge|google|vi(\W|$)/i],
  ['Bills', /electric|gas|lpg|fastag|water|loan|insurance|broadband|postpaid|credit|bill|emi/i],
  ['PAN & coupons', /pan|coupon|nsdl|uti|find/i],
];

const OWN = ['id', 'name', 'user_id', 'status'];

/** The rate columns of a plan that hold the text, under the kind of service they belong to. */
export function rateGroups(
  plan: Record<string, unknown>,
  find: string,
): Array<[title: string, columns: string[]]> {
  const wanted = find.trim().toLowerCase();
  const shown = Object.keys(plan).filter(
    (column) => !OWN.includes(column) && column.toLowerCase().includes(wanted),
  );
  return Object.entries(
    Object.groupBy(shown, (column) => GROUPS.find(([, words]) => words.test(column))?.[0] ?? 'Other'),
  ) as Array<[string, string[]]>;
}
