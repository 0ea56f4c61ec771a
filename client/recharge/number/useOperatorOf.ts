import { useEffect, useState } from 'react';
import { callApi } from '../../frame/api.ts';
import { useAnswer } from '../../kit/useAnswer.ts';
import type { DetectedOperator, Operator } from '../answers.ts';

/** A plan service that is well answers sooner. After that the shop may choose by hand, with its customer waiting. */
const PATIENCE_MS = 4_000;

interface Asked {
  number: string;
  type: 'MOBILE' | 'DTH';
  /** False while the number is too short to belong to anybody. */
  complete: boolean;
  operators: readonly Operator[];
  delay?: number;
}

/** Whose customer a number is: as the shop chose, or else as the service finds out. */
export function useOperatorOf({ number, type, complete, operators, delay }: Asked) {
  const question = complete && operators.length > 0 ? number : '';
  const { data, busy, failure } = useAnswer(
    question,
    () => callApi<DetectedOperator>('recharge', 'detect_operator', { number, type }),
    delay,
  );
  const [slow, setSlow] = useState('');
  useEffect(() => {
    if (!busy) return;
    const timer = setTimeout(setSlow, PATIENCE_MS, question);
    return () => clearTimeout(timer);
  }, [busy, question]);

  // With what was known then: plans that a late answer exchanged would move under a finger.
  const [choice, setChoice] = useState<DetectedOperator & { number: string }>();
  const chosen = choice?.number === number ? choice : undefined;
  const found = question ? (chosen ?? data) : undefined;
  return {
    operator: operators.find(({ operator_id }) => operator_id === found?.operator),
    circle: found?.circle,
    circleCode: found?.circle_code ?? '',
    detecting: busy && !chosen && slow !== question,
    /** Still on its way, though the shop may choose by now. */
    asking: busy,
    failure,
    // The circle was found for the other operator's network. Its plans still fit best.
    choose: (operator: string) =>
      setChoice({ number, operator, circle: '', circle_code: data?.circle_code ?? '' }),
  };
}
