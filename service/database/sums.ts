/** In SQL, how many rows meet the condition. A count, since the driver would give their sum as a text. */
export const count_if = (condition: string): string => `COUNT(IF(${condition}, 1, NULL))`;

/** In SQL, the rupees of those rows; "0.00" where there is none. */
export const sum_if = (condition: string, amount: string): string =>
  `COALESCE(SUM(IF(${condition}, ${amount}, 0)), 0)`;
