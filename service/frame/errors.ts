import type { ErrorCode } from '../../contract/answer.ts';

/** What a handler throws to refuse: words for the user, a code for the program, an HTTP status. */
export class ApiException extends Error {
  readonly errorCode: ErrorCode;
  readonly httpStatus: number;
  /** Keys beside the usual ones, such as the address where the user can go on. */
  readonly extra: Record<string, unknown>;

  constructor(
    message: string,
    errorCode: ErrorCode = 'ERROR',
    httpStatus = 200,
    extra: Record<string, unknown> = {},
  ) {
    super(message);
    this.name = 'ApiException';
    this.errorCode = errorCode;
    this.httpStatus = httpStatus;
    this.extra = extra;
  }
}

/** The app answers this code with its activation sheet. */
export const activation_required = (): ApiException =>
  new ApiException('Please activate your account to use this service.', 'ACTIVATION_REQUIRED', 402);

export const bad_input = (words: string): ApiException => new ApiException(words, 'BAD_INPUT');
