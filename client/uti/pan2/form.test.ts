/*
 * Tests the age arithmetic and the rules for a minor's representative by taking one form from
 * child to adult.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { ageOf, asSent, changed, EMPTY_FORM, problemOf } from './form.ts';

test('somebody comes of age on his birthday', () => {
  assert.deepEqual(
    ['2026-05-04', '2026-05-05'].map((today) => ageOf('2008-05-05', today)),
    [17, 18],
  );
});

test('a representative is asked for, signs and is sent for a minor only', () => {
  const place = {
    address1: 'aa',
    address2: 'bb',
    address3: 'cc',
    address4: 'dd',
    state: '19',
    district: 'PUNE',
  };
  // Counted back from the current year, so the applicant stays a minor whenever the test runs: 8
  // years old until 30 January, 9 from the 31st.
  const dob = `${new Date().getFullYear() - 9}-01-31`;
  const child = changed(EMPTY_FORM, { ...place, pincode: '411030', dob, ra_last_name: 'Kale' });
  assert.deepEqual([child.capacity, asSent(child).ra_last_name], ['7', 'Kale']);
  assert.equal(problemOf(2, child, '107'), 'Representative: select the title.');

  // Built from the child's form, so 'Kale' is still in it. That shows asSent leaving out the
  // representative's fields, not merely finding them blank.
  const adult = changed(child, { dob: '1990-01-31' });
  assert.deepEqual([adult.capacity, problemOf(2, adult, '107'), asSent(adult).dob], ['1', '', '31/01/1990']);
  assert.ok(Object.keys(asSent(adult)).every((field) => !field.startsWith('ra_')));
});
