/** One line in the server's log. Never hand it a password, PIN, code, key or full identity number. */
export function log(tag: string, what: unknown, about = ''): void {
  console.error(`${new Date().toISOString()} [${tag}] ${about}${about && ' '}${log_words(what)}`);
}

/** What went wrong. The driver's own message would repeat the statement with its values, which may be secret. */
export function error_text(error: unknown): string {
  const { sqlMessage, message, code } = error as { sqlMessage?: string; message?: string; code?: string };
  // Where a name has several addresses and none answers, there is only a code.
  return sqlMessage ?? (message || code) ?? String(error);
}

/** An error in one line, with the place where it happened: "TypeError: no such thing @ file.ts:12". */
export function log_words(error: unknown): string {
  if (!(error instanceof Error)) return String(error);
  const text = first_line(error_text(error));
  // "fetch failed" and the like say nothing without it.
  const reason = error.cause instanceof Error ? ` (${first_line(error_text(error.cause))})` : '';
  const place = own_place(error.stack);
  return `${error.name}: ${text}${reason}${place && ` @ ${place}`}`;
}

const first_line = (text: string): string => text.split('\n', 1).join();

/** The file and line of ours from which the error came; for a failed statement, those that sent it. */
function own_place(stack = ''): string {
  const calls = stack.split('\n').filter((line) => /^\s+at /.test(line));
  const own = calls.find((line) => !/node_modules|node:|\/service\/database\//.test(line));
  const [, place = ''] = /(?<![^\s()])([^\s()]+:\d+):\d+\)?$/.exec(own ?? '') ?? [];
  return place.replace(/^.*\/(?=service\/)/, '');
}
