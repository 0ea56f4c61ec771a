import { useEffect } from 'react';
import type { Operator } from '../answers.ts';
import { useOperatorOf } from '../number/useOperatorOf.ts';
import { useDthInfo } from './useDthInfo.ts';

/** Companies' customer ids begin to be one at this length. */
const SHORTEST = 6;
const TYPING_PAUSE_MS = 700;

/** Whose customer a DTH number is, and what his company tells about him. */
export function useDthCustomer(number: string, operators: readonly Operator[]) {
  const longEnough = number.length >= SHORTEST;
  const customer = useOperatorOf({
    number,
    type: 'DTH',
    complete: longEnough,
    operators,
    delay: TYPING_PAUSE_MS,
  });
  const { operator } = customer;

  const details = useDthInfo();
  const { loadInfo, reset } = details;
  const id = operator?.operator_id;
  useEffect(() => {
    if (longEnough && id) void loadInfo(number, id);
    else reset();
  }, [number, longEnough, id, loadInfo, reset]);

  return { ...customer, longEnough, details };
}
