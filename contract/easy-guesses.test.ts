/*
 * Puts lists of candidate passwords and PINs to the checks, together with the details of an
 * invented owner. Whole filtered lists are compared, so a failure shows the very entries that were
 * judged otherwise.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { is_easy_password, is_easy_pin } from './easy-guesses.ts';

const OWNER = {
  username: 'RT1000003',
  mobile_no: '9820017346',
  email_id: 'sunita.j@example.in',
  owner_name: 'Sunita Jadhav',
  shop_name: 'Sai Communication',
};

test('what a thief tries first is no password, and what only looks weak is one', () => {
  const easy =
    `12345678 1234567890 87654321 00000000 @@@@@@@@ abcdefgh Abcd@1234 password Password@123 INDIA123
    9820017346 09820017346 +919820017346 98200-17346 rt1000003 RT1000003@123 sunita.j Sunita@123 sunitajadhav1
    saicommunication`.split(/\s+/);
  // The filter is turned round: what remains are the entries that were not found easy, and none
  // may remain.
  assert.deepEqual(
    easy.filter((password) => !is_easy_password(password, OWNER)),
    [],
  );
  const own = [
    '9820017347',
    'sunita weds ravi',
    'blue cow 12',
    'Sunita@1985',
    '!?#%&/()',
    '!?#%&/()12',
    'a-_-;-)-',
    'मेरीदुकान',
    'd3b07384d1',
  ];
  // The same passwords are tried with null details and with none at all.
  for (const owner of [OWNER, { mobile_no: null, email_id: null }, {}])
    assert.deepEqual(
      own.filter((password) => is_easy_password(password, owner)),
      [],
    );
});

test('a PIN is neither a common one nor read off the owner’s number or birthday', () => {
  const easy = (dob: unknown) =>
    '1234 4321 7890 1111 1212 2580 9820 7346 1987 2306 0623 1986 4719 2001 8712'
      .split(' ')
      .filter((pin) => is_easy_pin(pin, { ...OWNER, dob }));
  // The last two are the first and the last four digits of the owner's mobile number, 9820017346.
  const always = ['1234', '4321', '7890', '1111', '1212', '2580', '9820', '7346'];
  // One birthday in two spellings. Expected are its year, day with month, and month with day, in
  // the order of the candidates, since a filter keeps it.
  for (const dob of ['1987-06-23', '23/06/1987'])
    assert.deepEqual(easy(dob), [...always, '1987', '2306', '0623']);
  assert.deepEqual(easy('1987'), [...always, '1987']);
  assert.deepEqual(easy(null), always);
});
