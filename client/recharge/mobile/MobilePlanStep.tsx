/*
 * Shows what can be bought for a number whose operator is known, and hands the picked item to the
 * purchase. PlanStep calls the child function with the current tab: offers are flattened into one
 * run of tiles, while plans keep their groups. An empty tab shows its error, if there is one, and
 * a refresh button. The operator can be corrected in place through a grid under the header.
 */
import { RefreshCw } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { dotted } from '../../kit/dotted.ts';
import { groupedText } from '../../kit/GroupedNumber.tsx';
import type { Operator } from '../answers.ts';
import { OperatorGrid } from '../number/OperatorGrid.tsx';
import type { usePurchase } from '../pay/usePurchase.ts';
import { NoneListed } from '../plans/NoneListed.tsx';
import { OperatorHeader } from '../plans/OperatorHeader.tsx';
import { PlanOfferList, PlanTiles } from '../plans/PlanOfferList.tsx';
import { PlanStep } from '../plans/PlanStep.tsx';
import type { useMobilePlans } from './useMobilePlans.ts';

interface Props {
  number: string;
  operators: readonly Operator[];
  operator: Operator;
  circle: string;
  onChoose: (operator: string) => void;
  onBack: () => void;
  lists: ReturnType<typeof useMobilePlans>;
  purchase: ReturnType<typeof usePurchase>;
}

export function MobilePlanStep({
  number,
  operators,
  operator,
  circle,
  onChoose,
  onBack,
  lists,
  purchase,
}: Props) {
  // Kept in this screen and not in the parent, so a step back to the number and a return find the
  // grid closed.
  const [choosing, setChoosing] = useState(false);
  const shown = groupedText(number);
  // The tab decides only the words and which error is shown. The button asks for both lists again,
  // whichever tab it stands on.
  const refresh = (tab: 'offers' | 'plans') => (
    <NoneListed tab={tab} why={tab === 'plans' ? lists.plansError : lists.offersError}>
      <Button kind="plain" full icon={RefreshCw} onClick={lists.refresh}>
        Refresh {tab}
      </Button>
    </NoneListed>
  );
  return (
    <PlanStep
      label={`Plans for ${shown}`}
      header={
        <>
          <OperatorHeader
            operator={operator}
            number={shown}
            about={dotted(`${operator.operator_name} Prepaid`, circle)}
            onBack={onBack}
            onChangeOperator={() => setChoosing(true)}
          />
          {choosing && (
            <Card title="Choose the operator">
              <OperatorGrid
                operators={operators}
                chosen={operator.operator_id}
                onChoose={(chosen) => {
                  // The parent keeps the choice together with the number it was made for. The new
                  // operator id changes the question in useMobilePlans, so the lists below follow
                  // without a refresh.
                  onChoose(chosen);
                  setChoosing(false);
                }}
              />
            </Card>
          )}
        </>
      }
      purchase={purchase}
      lists={lists}
    >
      {(tab) =>
        tab === 'offers' ? (
          lists.offers.length > 0 ? (
            <PlanTiles offers items={lists.offers.flatMap(({ list }) => list)} onPick={purchase.pick} />
          ) : (
            refresh('offers')
          )
        ) : lists.plans.length > 0 ? (
          <PlanOfferList groups={lists.plans} onPick={purchase.pick} />
        ) : (
          refresh('plans')
        )
      }
    </PlanStep>
  );
}
