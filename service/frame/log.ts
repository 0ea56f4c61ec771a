/** One line in the server's log. Never hand it a password, PIN, code, key or full identity number. */
export function log(tag: string, what: unknown, about = ''): void {
  const words = what instanceof Error ? describe(what) : String(what);
  console.error(`${new Date().toISOString()} [${tag}] ${about}${about && ' '}${words}`);
}

function describe(error: Error): string {
  const place = /\(?([^\s()]+:\d+):\d+\)?$/m.exec(
    error.stack?.split('\n').find((line) => /^\s+at /.test(line) && !line.includes('node_modules')) ?? '',
  );
  // The driver's messages repeat the statement with its values, which may be secret.
  const message = (error as { sqlMessage?: string }).sqlMessage ?? error.message;
  return `${error.name}: ${message.split('\n')[0]}${place ? ` @ ${place[1]}` : ''}`;
}
