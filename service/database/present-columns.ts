import type { Connection, Pool } from 'mariadb';

/** A column as this database has it. */
export type PresentColumn = {
  in_table: string;
  name: string;
  /** With its width: "varchar(100)". */
  type: string;
  nullable: 'YES' | 'NO';
  /** As SQL writes it; null where there is none. */
  standard: string | null;
  extra: string;
  /** In characters, of a text. */
  width: number | null;
  charset: string | null;
  collation: string | null;
  comment: string;
};

/** Without a join, which would read the tables anew for every column. */
export const present_columns = (connection: Connection | Pool): Promise<PresentColumn[]> =>
  connection.query(
    `SELECT table_name AS in_table, column_name AS name, column_type AS type, is_nullable AS nullable,
       column_default AS standard, extra, character_maximum_length AS width, character_set_name AS charset,
       collation_name AS collation, column_comment AS comment
     FROM information_schema.columns
     WHERE table_schema = DATABASE() AND table_name IN (
       SELECT table_name FROM information_schema.tables WHERE table_schema = DATABASE() AND table_type = 'BASE TABLE')
     ORDER BY table_name, ordinal_position`,
  );

/** What changes this much of a column and leaves the rest as it is. */
export function modified(column: PresentColumn, changes: Partial<PresentColumn>): string {
  const { name, type, nullable, standard, charset, collation, comment } = { ...column, ...changes };
  const rest = [
    charset !== null && `CHARACTER SET ${charset} COLLATE ${collation}`,
    nullable === 'NO' && 'NOT NULL',
    standard !== null && `DEFAULT ${standard}`,
    comment && `COMMENT '${comment.replace(/['\\]/g, '\\$&')}'`,
  ].filter(Boolean);
  return [`MODIFY \`${name}\` ${type}`, ...rest].join(' ');
}
