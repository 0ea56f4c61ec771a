import { failedWith } from '../../frame/api.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import type { useOperatorOf } from './useOperatorOf.ts';

/** Why the shop must choose by hand. When its account was refused, nobody has looked for the operator at all. */
export function NoOperator({
  failure,
  asking,
}: Pick<ReturnType<typeof useOperatorOf>, 'failure' | 'asking'>) {
  const refused = failedWith(failure, 'KYC_REQUIRED', 'ACTIVATION_REQUIRED');
  return (
    <>
      {refused && <ErrorBox msg={failure.message} />}
      <p role="status" className="font-medium">
        {refused
          ? 'Choose the operator'
          : asking
            ? 'Finding the operator takes long. You can choose it yourself.'
            : 'We could not find the operator. Please choose it.'}
      </p>
    </>
  );
}
