/*
 * Draws the lookup buttons of the classic form, two for every kind and two more for DTH, and hands
 * each press to the matching callback.
 */
import { Button } from '../../kit/Button.tsx';
import type { useDthInfo } from '../dth/useDthInfo.ts';
import type { Kind } from '../kinds.ts';
import type { PanelKind } from './ClassicPlans.tsx';

interface Props {
  kind: Kind;
  /** Number and operator are known. */
  ready: boolean;
  details: ReturnType<typeof useDthInfo>;
  onPanel: (panel: PanelKind) => void;
  onInfo: () => void;
  onHeavy: () => void;
}

export function ClassicTools({ kind, ready, details, onPanel, onInfo, onHeavy }: Props) {
  // Nothing can be pressed until ready is true. The busy flag locks just its own button, so a
  // running info lookup leaves the status check usable.
  const tool = (label: string, onClick: () => void, busy = false) => (
    <Button kind="plain" disabled={!ready || busy} onClick={onClick}>
      {label}
    </Button>
  );
  return (
    <div className="grid grid-cols-2 gap-2 wide:flex">
      {tool('Browse plans', () => onPanel('plans'))}
      {tool(kind === 'DTH' ? 'Offers' : 'R-Offers', () => onPanel('offers'))}
      {kind === 'DTH' && tool('Customer info', onInfo, details.infoBusy)}
      {kind === 'DTH' && tool('Check status', onHeavy, details.heavyBusy)}
    </div>
  );
}
