/*
 * Fills the shared plan step with what is special to DTH: the customer card, a shortcut for the
 * monthly amount and the lists for plans and offers. The data comes from the parent's hooks, and a
 * pick or the shortcut goes straight into the shared purchase. A list without groups gives way to
 * a notice with a retry.
 */
import { Button } from '../../kit/Button.tsx';
import { Chip } from '../../kit/Chips.tsx';
import { dotted } from '../../kit/dotted.ts';
import { wholeRupees } from '../../kit/format.ts';
import { Skeleton } from '../../kit/Skeleton.tsx';
import type { Operator } from '../answers.ts';
import type { usePurchase } from '../pay/usePurchase.ts';
import { NoneListed } from '../plans/NoneListed.tsx';
import { OperatorHeader } from '../plans/OperatorHeader.tsx';
import { PlanOfferList } from '../plans/PlanOfferList.tsx';
import { PlanStep } from '../plans/PlanStep.tsx';
import { cleanProviderValue, monthlyAmount } from './customer-words.ts';
import { DthCustomerCard } from './DthCustomerCard.tsx';
import type { useDthInfo } from './useDthInfo.ts';
import type { useDthPlans } from './useDthPlans.ts';

interface Props {
  number: string;
  operator: Operator;
  /** What is bought: "Tata Sky DTH". */
  title: string;
  details: ReturnType<typeof useDthInfo>;
  lists: ReturnType<typeof useDthPlans>;
  purchase: ReturnType<typeof usePurchase>;
  onBack: () => void;
  onChangeOperator: () => void;
}

export function DthPlanStep({ number, operator, title, details, lists, purchase, ...on }: Props) {
  // Empty until the details arrive, and also when the company writes "NA" for a name.
  const customer = cleanProviderValue(details.info?.customer_name);
  return (
    <PlanStep
      label={`Plans for ${number}`}
      header={<OperatorHeader operator={operator} number={number} about={dotted(title, customer)} {...on} />}
      purchase={purchase}
      shortcut={<Monthly details={details} purchase={purchase} />}
      customer={
        <DthCustomerCard
          d={details}
          onInfo={() => details.loadInfo(number, operator.operator_id)}
          onHeavy={() => details.loadHeavy(number, operator.operator_id)}
        />
      }
      lists={lists}
    >
      {(tab) => {
        // The tab's name is also the key of its list, so tabs and the fields of useDthPlans must
        // keep the same names.
        const groups = lists[tab];
        if (groups.length > 0)
          return <PlanOfferList groups={groups} offers={tab === 'offers'} onPick={purchase.pick} />;
        // Covers a failed load as well as an empty answer; the error of this tab tells the two
        // apart.
        return (
          <NoneListed tab={tab} why={tab === 'plans' ? lists.plansError : lists.offersError}>
            <Button kind="plain" full onClick={lists.retry}>
              Try again
            </Button>
          </NoneListed>
        );
      }}
    </PlanStep>
  );
}

/** Most customers pay what they pay every month. */
function Monthly({ details, purchase }: Pick<Props, 'details' | 'purchase'>) {
  // Holds the chip's place while the details load.
  if (details.infoBusy) return <Skeleton className="h-9 w-52 rounded-full" />;
  const monthly = monthlyAmount(details.info?.monthly);
  // An unknown amount comes back as 0, which must not be offered.
  if (monthly <= 0) return null;
  // The purchase keeps its amount as text, so it is compared as a number: "300" typed by hand
  // marks the chip too. A monthly "Rs.299.50" is offered as 300.
  return (
    <div>
      <Chip
        selected={Number(purchase.amount) === monthly}
        onClick={() => purchase.setAmount(String(monthly))}
      >
        Monthly recharge {wholeRupees(monthly)}
      </Chip>
    </div>
  );
}
