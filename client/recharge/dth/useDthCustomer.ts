import { useEffect, useState } from 'react';
import { callApi } from '../../frame/api.ts';
import { useAnswer } from '../../kit/useAnswer.ts';
import type { DetectedOperator, Operator } from '../answers.ts';
import { useDthInfo } from './useDthInfo.ts';

/** Companies' customer ids begin to be one at this length. */
const SHORTEST = 6;
const TYPING_PAUSE_MS = 700;

/** Whose customer a DTH number is, and what his company tells about him. */
export function useDthCustomer(number: string, operators: readonly Operator[]) {
  const longEnough = number.length >= SHORTEST;
  const { data, busy, failure } = useAnswer(
    longEnough && operators.length > 0 ? number : '',
    () => callApi<DetectedOperator>('recharge', 'detect_operator', { number, type: 'DTH' }),
    TYPING_PAUSE_MS,
  );
  const [choice, setChoice] = useState({ number: '', operator: '' });
  const wanted = busy ? '' : choice.number === number ? choice.operator : data?.operator;
  const operator = operators.find(({ operator_id }) => operator_id === wanted);

  const details = useDthInfo();
  const { loadInfo, reset } = details;
  const id = operator?.operator_id;
  useEffect(() => {
    if (longEnough && id) void loadInfo(number, id);
    else reset();
  }, [number, longEnough, id, loadInfo, reset]);

  return {
    longEnough,
    operator: longEnough ? operator : undefined,
    detecting: busy,
    failure,
    details,
    choose: (chosen: string) => setChoice({ number, operator: chosen }),
  };
}
