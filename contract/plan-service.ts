// How the service that knows the operators' plans is asked. The app writes the questions, our service passes them on.

/** What it calls our operators; 2 and 3 have one plan list. */
export const PLAN_OPERATOR_CODES: Readonly<Record<string, string>> = {
  1: '2',
  2: '23',
  3: '23',
  4: '11',
  5: '4',
  6: '5',
};

/** Where nobody knows the number's circle. */
export const ALL_INDIA_CIRCLE = '51';
