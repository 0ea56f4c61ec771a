import type { Connection } from 'mariadb';
import { our_collation } from './collation.ts';
import { table_files } from './table-files.ts';

const TURN = "CONCAT('kavro_tables_', DATABASE())";

/** The statements of one file; none of ours holds a semicolon at a line's end inside a text. */
const statements = (text: string) =>
  text
    .replace(/^ *--.*$/gm, '')
    .split(/;\s*$/m)
    .map((statement) => statement.trim())
    .filter(Boolean);

/** Makes every table and column that is missing. Runs at start only: it would commit what is open. */
export async function make_tables(connection: Connection): Promise<void> {
  const server = connection.info;
  if (!server?.isMariaDB() || !server.hasMinVersion(10, 10, 0))
    throw new Error(`The database must be MariaDB 10.10 or later; this one is ${server?.serverVersion.raw}.`);
  // Two services that start at once would both find a first row missing. A new column may take long.
  const [{ taken }] = await connection.query(`SELECT GET_LOCK(${TURN}, 3600) AS taken`);
  if (!taken) throw new Error('Another service has been preparing this database for an hour.');
  try {
    const form = `) ENGINE=InnoDB DEFAULT CHARACTER SET utf8mb4 COLLATE ${await our_collation(connection)}`;
    for (const statement of table_files().flatMap(statements))
      await connection.query(statement.replace(/\) ENGINE=InnoDB/, form));
  } finally {
    await connection.query(`DO RELEASE_LOCK(${TURN})`).catch(() => {});
  }
}
