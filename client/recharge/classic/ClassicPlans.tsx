/*
 * Fetches and shows either the plans or the special offers for the chosen operator. The props form
 * a question, listsOf picks the matching fetch, and useAnswer supplies data, error and busy for
 * the card. A picked item goes to the parent, which also decides when the panel closes.
 */
import { X } from 'lucide-react';
import { useState } from 'react';
import { CLASS } from '../../frame/classes.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { IconButton } from '../../kit/IconButton.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { LoadingBlock } from '../../kit/Spinner.tsx';
import { useAnswer } from '../../kit/useAnswer.ts';
import type { Operator } from '../answers.ts';
import type { Kind } from '../kinds.ts';
import {
  fetchDthOffers,
  fetchDthPlans,
  fetchMobilePlans,
  fetchROffers,
  NO_DTH_PLANS,
  type PlanOfferItem,
} from '../plans/offerFetch.ts';
import { PlanOfferList } from '../plans/PlanOfferList.tsx';

export type PanelKind = 'plans' | 'offers';

interface Props {
  panel: PanelKind;
  kind: Kind;
  number: string;
  operator: Operator;
  circleCode: string;
  onPick: (item: PlanOfferItem) => void;
  onClose: () => void;
}

const NO_DTH_OFFER = 'No special offer for this customer right now.';

/**
 * Carries the operator's id in place of the whole object, so the key made from it changes with the
 * choice and not with other operator data.
 */
type Question = Pick<Props, 'panel' | 'kind' | 'number' | 'circleCode'> & { operator: string };

async function listsOf({ panel, kind, number, operator, circleCode }: Question) {
  // R-offers belong to a number, but mobile plans depend on operator and circle alone, so the
  // number is not passed for them.
  if (kind !== 'DTH')
    return panel === 'offers' ? fetchROffers(number, operator) : fetchMobilePlans(operator, true, circleCode);
  const customer = { number, operator };
  const groups = await (panel === 'offers' ? fetchDthOffers(customer) : fetchDthPlans(customer));
  // An empty DTH list is turned into an error, so the card shows a sentence and a retry button
  // instead of an empty list.
  if (groups.length === 0) throw new Error(panel === 'offers' ? NO_DTH_OFFER : NO_DTH_PLANS);
  return groups;
}

/** The list that the shop asked for, under the form. */
export function ClassicPlans({ panel, kind, number, operator, circleCode, onPick, onClose }: Props) {
  const [tries, setTries] = useState(0);
  const question = { panel, kind, number, operator: operator.operator_id, circleCode };
  // The count is in the key only to make a repeated question look new: after one tap on "Try
  // again" the key ends in 1 instead of 0, with the question itself unchanged.
  const { data, error, busy } = useAnswer(`${JSON.stringify(question)} ${tries}`, () => listsOf(question));
  const offers = panel === 'offers';
  const title = !offers
    ? `${operator.operator_name} plans`
    : kind === 'DTH'
      ? 'Special offers for this customer'
      : 'R-Offers for this number';
  // Errors in the offers panel appear as quiet text, since having no offer is an ordinary answer;
  // those for plans use the error box.
  return (
    <Card
      title={title}
      action={
        <IconButton
          icon={X}
          label="Close plans"
          onClick={onClose}
          className={`${CLASS.stepBack} -mt-2 -mr-2`}
        />
      }
    >
      {busy && <LoadingBlock />}
      {error && (
        <div className="grid gap-3">
          {offers ? <p className="py-3 text-center text-soft">{error}</p> : <ErrorBox msg={error} />}
          <Button kind="plain" full onClick={() => setTries((count) => count + 1)}>
            Try again
          </Button>
        </div>
      )}
      {data && <PlanOfferList groups={data} offers={offers} onPick={onPick} />}
    </Card>
  );
}
