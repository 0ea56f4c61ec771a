/** What the DTH data service calls our operators. */
export const DTH_MPLAN_CODES: Record<string, string> = { 7: '24', 8: '6', 9: '12', 10: '7', 11: '11' };

/** Its older addresses know them by name: the status check by one, the plan list by another. */
export const DTH_NAMES: Record<string, { name: string; label: string }> = {
  7: { name: 'Airteldth', label: 'Airtel dth' },
  8: { name: 'Dishtv', label: 'Dish tv' },
  9: { name: 'Sundirect', label: 'Sun direct' },
  10: { name: 'TataSky', label: 'Tata Sky' },
  11: { name: 'Videocon', label: 'Videocon' },
};
