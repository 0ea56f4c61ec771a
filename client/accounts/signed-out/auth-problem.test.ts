import assert from 'node:assert/strict';
import { test } from 'node:test';
import { ApiError } from '../../frame/api.ts';
import { authProblem } from './auth-problem.ts';

test('who has to wait reads how long, in the words of the service', () => {
  const words = 'Too many attempts. Please wait up to an hour and try again.';
  assert.equal(authProblem(new ApiError(words, 'RATE_LIMIT')).text, words);
});
