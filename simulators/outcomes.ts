/** What an outside company can do with a request, and how the page says it. */
export const OUTCOMES = {
  success: 'succeeds at once',
  refused: 'is refused',
  'refused-first': 'is refused by the first provider only',
  pending: 'is pending, then succeeds',
  'pending-failed': 'is pending, then fails',
  twice: 'is pending, then reported as a success twice',
  silent: 'gets no answer',
  rubbish: 'gets an unreadable answer',
  html: 'gets an error page',
  'cut-off': 'loses its connection',
  'broken-down': 'is carried out, but the server answers “FAILED” with HTTP 504',
  'timed-out': 'is carried out, but the server answers “FAILED” with HTTP 408',
  notice: 'is answered with a notice about works there; all but tokens and PAN 2.0 are carried out',
  late: 'succeeds after three seconds',
} as const;

export type Outcome = keyof typeof OUTCOMES;

export const is_outcome = (text: string): text is Outcome => Object.hasOwn(OUTCOMES, text);

/** Outcomes that any company can have; the others need an order. */
export const PLAIN_OUTCOMES: readonly Outcome[] = [
  'refused',
  'silent',
  'rubbish',
  'html',
  'cut-off',
  'broken-down',
  'timed-out',
  'notice',
  'late',
];

/** For a company that takes orders which end later. */
export const ORDER_OUTCOMES: readonly Outcome[] = [...PLAIN_OUTCOMES, 'success', 'pending', 'pending-failed'];

/** The last two digits of a recharged number ask for an outcome. */
const NUMBER_ENDINGS: ReadonlyMap<string, Outcome> = new Map([
  ['91', 'refused'],
  ['92', 'refused-first'],
  ['93', 'pending'],
  ['94', 'pending-failed'],
  ['95', 'silent'],
  ['96', 'rubbish'],
  ['97', 'late'],
]);

export const outcome_of_number = (number: string): Outcome =>
  NUMBER_ENDINGS.get(number.trim().slice(-2)) ?? 'success';

/** The same for the simulators' page. */
export const NUMBER_GUIDE = [
  ...[...NUMBER_ENDINGS].map(([ending, outcome]) => [`… ${ending}`, OUTCOMES[outcome]] as const),
  ['others', OUTCOMES.success] as const,
];

/** For a company that does not know whether it is the first one asked. */
export const LONE_NUMBER_GUIDE = NUMBER_GUIDE.map(
  ([ask, outcome]) => [ask, outcome === OUTCOMES['refused-first'] ? OUTCOMES.refused : outcome] as const,
);
