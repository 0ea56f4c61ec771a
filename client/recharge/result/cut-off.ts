import { useState } from 'react';
import type { ApiAnswer } from '../../../contract/answer.ts';
import type { RechargeResult } from '../../../contract/recharge.ts';
import { unanswered } from '../../frame/api.ts';
import { ownStore, parsed } from '../../frame/storage.ts';
import { type Lost, useLost } from '../../paying/useLost.ts';
import { lostAnswer, type Recharged } from '../answers.ts';
import type { Kind } from '../kinds.ts';

/** A recharge that was being paid when the phone, short of memory, dropped the page, or somebody closed the app. */
type CutOff = { kind: Kind; number: string; operator: string; at: number };

const PLACE = 'kavro_cut_off';
/** Later the number can have its next recharge, and whoever comes back wants to sell. */
const KEPT_MS = 600_000;

export const forgetCutOff = () => ownStore.remove(PLACE);

/** Remembers the sale until its answer is read. */
export async function rememberedWhile(sale: Omit<CutOff, 'at'>, pay: () => Promise<ApiAnswer>) {
  ownStore.set(PLACE, JSON.stringify({ ...sale, at: Date.now() } satisfies CutOff));
  try {
    const answer = await pay();
    forgetCutOff();
    return answer;
  } catch (failure) {
    if (!unanswered(failure)) forgetCutOff();
    throw failure;
  }
}

function remembered(): (CutOff & Lost) | undefined {
  const sale = parsed(ownStore.get(PLACE)) as CutOff | null;
  const since = () => Date.now() - sale!.at;
  if (!sale || since() > KEPT_MS) return;
  return { ...sale, sincePaid: since, sinceLost: since, lookUp: lostAnswer(sale.number) };
}

/** Tells whoever opens the page again how the sale ended that he last saw being paid. */
export function useCutOff(onRecharged: (result: Recharged, kind: Kind) => void) {
  const [sale, setSale] = useState(remembered);
  useLost<RechargeResult>(sale, (end) => {
    setSale(undefined);
    // Another tab has told it meanwhile, or the next sale is being paid here.
    if (!sale || remembered()?.at !== sale.at) return;
    forgetCutOff();
    if (end === 'none') return;
    onRecharged({ ...end, order: { ...end.order, operator: sale.operator } }, sale.kind);
  });
}
