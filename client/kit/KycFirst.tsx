import type { ComponentProps, ReactNode } from 'react';
import { failedWith } from '../frame/api.ts';
import { Card } from './Card.tsx';
import { KycNeeded } from './KycNeeded.tsx';
import { Loaded } from './Loaded.tsx';

type Refused = { needsKyc: string };

/** For a call's `catch`: a missing identity check is an answer, and trying again would not mend it. */
export function orKyc(failure: unknown): Refused {
  if (failedWith(failure, 'KYC_REQUIRED')) return { needsKyc: failure.message };
  throw failure;
}

interface Props<T> {
  of: ComponentProps<typeof Loaded<T | Refused>>['of'];
  /** What he can do here afterwards. */
  text: string;
  children: (data: T) => ReactNode;
}

/** A loaded page that is only for those whose identity is checked. */
export const KycFirst = <T extends object>({ of, text, children }: Props<T>) => (
  <Loaded of={of}>
    {(answer) =>
      'needsKyc' in answer ? (
        <Card>
          <KycNeeded title={answer.needsKyc} text={text} />
        </Card>
      ) : (
        children(answer)
      )
    }
  </Loaded>
);
