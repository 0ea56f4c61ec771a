/*
 * Turns a PIN code into a district and a block that can still be edited, and picks the state
 * through `chooseState`. A change of the code aborts the lookup before it.
 */
import { useEffect, useRef, useState } from 'react';
import { is_pin_code } from '../../../contract/numbers.ts';
import { type KnownPlace, lookUpPinCode } from './pin-code.ts';

/** What the PIN code tells about the place. The person can correct it. */
export function usePlace(pinCode: string, chooseState: (id: string) => void) {
  // null means no full code yet or a failed lookup; 'none' means that nobody knows the code.
  const [lookup, setLookup] = useState<KnownPlace | 'loading' | 'none' | null>(null);
  const [district, setDistrict] = useState('');
  const [block, setBlock] = useState('');
  // The ref lets the effect call the newest function without depending on it; a function made anew
  // on each render would otherwise start a lookup each time.
  const choose = useRef(chooseState);
  choose.current = chooseState;

  useEffect(() => {
    if (!is_pin_code(pinCode)) {
      setLookup(null);
      setDistrict('');
      setBlock('');
      return;
    }
    const leave = new AbortController();
    const show = (found: KnownPlace | null) => {
      // An aborted lookup still settles, and its late answer would overwrite that of the newer
      // code.
      if (leave.signal.aborted) return;
      setLookup(found ?? 'none');
      if (!found) return;
      setDistrict(found.district);
      setBlock(found.block);
      // Empty when the state's name matched none of ours; the choice made so far then stays.
      if (found.stateId) choose.current(found.stateId);
    };
    setLookup('loading');
    lookUpPinCode(pinCode, leave.signal).then(show, () => leave.signal.aborted || setLookup(null));
    return () => leave.abort();
  }, [pinCode]);

  return {
    lookup,
    district,
    setDistrict,
    block,
    setBlock,
    /** As the service wants it, without what is unknown. */
    named: () =>
      district || block ? { district_name: district.trim(), taluka_name: block.trim() } : undefined,
  };
}
