/*
 * Holds authProblem to its handling of RATE_LIMIT: the service's words reach the reader, and one
 * refusal gets a title of its own.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { REFUSALS } from '../../../contract/refusals.ts';
import { ApiError } from '../../frame/api.ts';
import { authProblem } from './auth-problem.ts';

test('who has to wait reads how long, in the words of the service', () => {
  // The RATE_LIMIT card has an empty text, which is what lets these words through.
  const words = 'Too many attempts. Please wait up to an hour and try again.';
  assert.equal(authProblem(new ApiError(words, 'RATE_LIMIT')).text, words);
});

test('a newcomer on a full day does not read that he tried too often', () => {
  const { title, text } = authProblem(new ApiError(REFUSALS.too_many_newcomers, 'RATE_LIMIT'));
  // Without its own entry the title would be "Too many attempts".
  assert.deepEqual([title, text], ['Registration closed for today', REFUSALS.too_many_newcomers]);
});
