/** What stopped a start or a command: a line for what the operator can mend, a trace for a fault of ours. */
export function words_for(error: unknown): unknown {
  const { name, message, sqlMessage } = error as Error & { sqlMessage?: string };
  return name === 'Error' || name === 'SqlError' ? (sqlMessage ?? message) : error;
}
