import { useEffect, useRef, useState } from 'react';
import { is_mobile } from '../../../contract/numbers.ts';
import { callApi } from '../../frame/api.ts';
import { useAnswer } from '../../kit/useAnswer.ts';
import type { DetectedOperator, Operator } from '../answers.ts';
import type { Kind } from '../kinds.ts';

const DTH_PAUSE_MS = 600;
const DTH_SHORTEST = 6;

/** Finds the operator of the classic form's number and selects it. What the shop chose by hand stands. */
export function useClassicOperator(
  kind: Kind,
  number: string,
  operators: readonly Operator[],
  onFound: (operator: string) => void,
) {
  /** Asked for by hand: at once, and for shorter numbers too. */
  const [wanted, setWanted] = useState({ number: '', times: 0 });
  const byHand = wanted.number === number;
  const complete = kind === 'MOBILE' ? is_mobile(number) : kind === 'DTH' && number.length >= DTH_SHORTEST;
  const question = operators.length > 0 && number && (complete || byHand) ? number : '';
  const { data, busy } = useAnswer(
    question && (byHand ? `${question} ${wanted.times}` : question),
    () => callApi<DetectedOperator>('recharge', 'detect_operator', { number, type: kind }),
    kind === 'DTH' && !byHand ? DTH_PAUSE_MS : 0,
  );

  const chosenFor = useRef('');
  const latest = useRef({ number, operators, onFound });
  latest.current = { number, operators, onFound };
  useEffect(() => {
    const { number, operators, onFound } = latest.current;
    const known = operators.some(({ operator_id }) => operator_id === data?.operator);
    if (data && known && chosenFor.current !== number) onFound(data.operator);
  }, [data]);

  return {
    detecting: busy,
    found: data,
    detect() {
      chosenFor.current = '';
      setWanted(({ times }) => ({ number, times: times + 1 }));
    },
    /** The shop chose for this number. */
    settle() {
      chosenFor.current = number;
    },
  };
}
