import { useState } from 'react';
import { is_mobile } from '../../../contract/numbers.ts';
import { callApi } from '../../frame/api.ts';
import { useAnswer } from '../../kit/useAnswer.ts';
import type { DetectedOperator, Operator } from '../answers.ts';

export const capitalised = (text = '') => text.replace(/(^|\s)\S/g, (start) => start.toUpperCase());

/** Whose customer a number is: as the service knows it, or as the shop chose. */
export function useMobileCustomer(number: string, operators: readonly Operator[]) {
  const question = is_mobile(number) && operators.length > 0 ? number : '';
  const { data, busy, failure } = useAnswer(question, () =>
    callApi<DetectedOperator>('recharge', 'detect_operator', { number, type: 'MOBILE' }),
  );
  const [choice, setChoice] = useState({ number: '', operator: '' });
  const chosen = choice.number === number ? choice.operator : '';
  const wanted = question && (chosen || data?.operator);
  return {
    operator: operators.find(({ operator_id }) => operator_id === wanted),
    // The circle was found for the other operator's network. Its plans still fit best.
    circle: chosen ? '' : capitalised(data?.circle),
    circleCode: data?.circle_code ?? '',
    detecting: busy,
    failure,
    choose: (operator: string) => setChoice({ number, operator }),
  };
}
