/*
 * Shows what a paid search brought: the PAN with a copy button, or word that it is still being
 * looked for. Whether the order carries a PAN decides the wording, the state and the card below,
 * so the three cannot disagree.
 */
import { Check, Copy } from 'lucide-react';
import type { PanSearched } from '../../../contract/pan.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { formatMoney } from '../../kit/format.ts';
import { useCopied } from '../../kit/useCopied.ts';
import type { Paid } from '../../paying/purchase.ts';
import { ResultCard, type ResultWords } from '../../paying/ResultCard.tsx';

/**
 * Two states are enough, as the state passed to ResultCard is either 'success' or 'pending'.
 */
const WORDS: ResultWords = {
  success: ['PAN found'],
  pending: [
    'Request accepted',
    'The PAN is being searched. It will appear in History in a short while, no need to search again.',
  ],
};

interface Props {
  result: Paid<PanSearched>;
  /** Who was searched for. */
  facts: [label: string, value: string][];
  onNext: () => void;
}

export function SearchResult({ result, facts, onNext }: Props) {
  // A missing pan_no becomes empty text, which counts as pending. Without a balance the wallet
  // part of the line is left out.
  const { order_id, pan_no = '', balance } = result.order;
  // Called even without a PAN, since a hook may not depend on a condition; the button that uses it
  // appears with the PAN.
  const { copied, copy } = useCopied(pan_no);
  return (
    <ResultCard
      result={{ ...result, state: pan_no ? 'success' : 'pending' }}
      words={WORDS}
      about={`Order ${order_id}${balance ? ` · wallet\u00a0${formatMoney(balance)}` : ''}`}
      facts={facts}
      next={{ label: 'Search another', onClick: onNext }}
    >
      {pan_no && (
        <Card className="grid justify-items-center gap-3">
          <b className="select-all font-semibold text-3xl tracking-widest">{pan_no}</b>
          <Button kind="plain" icon={copied ? Check : Copy} onClick={copy} className="min-w-36">
            {copied ? 'Copied' : 'Copy PAN'}
          </Button>
        </Card>
      )}
    </ResultCard>
  );
}
