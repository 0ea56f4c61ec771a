/*
 * Checks a started demo world in two ways: its plans must leave a margin at each step of the
 * chain, and a second run of `make_tables` must not change stored rows. Both tests use the one
 * database that is filled before they run.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { start_world } from '../../test/world.ts';
import { connect_apart } from '../database/connection.ts';
import { make_tables } from '../database/tables.ts';
import { db_credentials } from '../frame/config.ts';
import { own } from '../frame/json.ts';
import { FIXED } from '../money/plan-units.ts';

const world = await start_world();
const { fetch_all } = world.sql;

test('every level of the chain earns in every sale', async () => {
  const chain = ['Retailer', 'Distributor', 'Super Distributor', 'White Label', 'Administrator'];
  const plans = await fetch_all('SELECT * FROM plans');
  const is_price = (column: string) => own(FIXED, column) === '₹';
  // Whatever column is left in `rates` counts as a rate, so a new column that is none has to be
  // taken out here too.
  const { id, name, user_id, status, ...rates } = plans[0]!;
  // Going up the chain, a price in rupees must fall and another rate must rise, strictly. Prices
  // of 107, 105 and 105 put the column in `flat`, because the third level gains nothing.
  const flat = Object.keys(rates).filter((column) => {
    const levels = chain.map((plan) => Number(plans.find((row) => row.name === plan)![column]));
    return levels.some(
      (rate, i) => i > 0 && (is_price(column) ? rate >= levels[i - 1]! : rate <= levels[i - 1]!),
    );
  });
  assert.deepEqual(flat, []);
});

test('a later start leaves the tables of a filled database as they are', async () => {
  const connection = await connect_apart(db_credentials());
  try {
    const tables = await connection.query<Array<Record<string, string>>>('SHOW TABLES');
    // The key of each row contains the database's name, so the table name is taken by value.
    const names = tables.flatMap((row) => Object.values(row)).join(', ');
    const before = await connection.query(`CHECKSUM TABLE ${names}`);
    await make_tables(connection);
    assert.deepEqual(await connection.query(`CHECKSUM TABLE ${names}`), before);
  } finally {
    await connection.end();
  }
});
