import { CircleOff } from 'lucide-react';
import { useState } from 'react';
import { Navigate, useLocation, useSearchParams } from 'react-router';
import { useServiceSwitches } from '../frame/switches.ts';
import { Card } from '../kit/Card.tsx';
import { EmptyState } from '../kit/EmptyState.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import type { Recharged } from './answers.ts';
import { PaymentWaitBanner } from './at-gateway/PaymentWaitBanner.tsx';
import { ClassicRecharge } from './classic/ClassicRecharge.tsx';
import { AutoDthRecharge } from './dth/AutoDthRecharge.tsx';
import { KINDS, type Kind, kindToShow, offeredKinds } from './kinds.ts';
import { AutoMobileRecharge } from './mobile/AutoMobileRecharge.tsx';
import { useRechargeMode } from './recharge-mode.ts';
import { RechargeOutcome } from './result/RechargeOutcome.tsx';
import { useOrderNews } from './result/useOrderNews.ts';

export default function Recharge() {
  const [query, setQuery] = useSearchParams();
  const offered = offeredKinds(useServiceSwitches());
  const wanted = query.get('t') ?? 'MOBILE';
  const kind = kindToShow(wanted, offered);
  if (!kind)
    return (
      <Card>
        <EmptyState
          icon={CircleOff}
          title="Not available right now"
          text="Recharge is switched off for the moment. Please check again later."
        />
      </Card>
    );
  // The heading and the menu go by the address.
  if (kind !== wanted) return <Navigate to={`?t=${kind}`} replace />;
  return (
    <Counter key={kind} kind={kind} offered={offered} onKind={(t) => setQuery({ t }, { replace: true })} />
  );
}

interface Props {
  kind: Kind;
  offered: readonly Kind[];
  onKind: (kind: Kind) => void;
}

/** One customer after the other: what he wants, then how it ended. */
function Counter({ kind, offered, onKind }: Props) {
  const modes = {
    MOBILE: useRechargeMode('mobile')[0],
    DTH: useRechargeMode('dth')[0],
    GOOGLEPLAY: 'classic',
  };
  const [focused, setFocused] = useState(false);
  /** Stays for the next customer of the classic form. */
  const [operator, setOperator] = useState('');

  // Who opens the page anew from the menu wants to sell, not to read the last result.
  const visit = useLocation().key;
  const [done, setDone] = useState<{ visit: string; result: Recharged; sold: Kind }>();
  const result = done?.visit === visit ? done.result : undefined;
  const finish = (ended: Recharged, sold = kind) => setDone({ visit, result: ended, sold });
  /** What was paid at a gateway may end under another tab. */
  const sold = done?.sold ?? kind;
  useOrderNews(
    result,
    (ended) =>
      // The shop may serve the next customer by now.
      setDone((before) =>
        before?.result.order.order_id === ended.order.order_id ? { ...before, result: ended } : before,
      ),
    // A code comes within three minutes.
    sold === 'GOOGLEPLAY' ? 22 : undefined,
  );

  if (result) return <RechargeOutcome kind={sold} result={result} onNew={() => setDone(undefined)} />;
  return (
    <div className="grid grid-cols-1 gap-3">
      <PaymentWaitBanner onRecharged={finish} />
      {!focused && offered.length > 1 && (
        <div className="max-w-[720px]">
          <Tabs
            label="What to recharge"
            tabs={offered.map((value) => ({ value, label: KINDS[value].tab }))}
            value={kind}
            onChange={onKind}
          />
        </div>
      )}
      {modes[kind] !== 'auto' ? (
        <ClassicRecharge kind={kind} operator={operator} onOperator={setOperator} onDone={finish} />
      ) : kind === 'DTH' ? (
        <AutoDthRecharge onDone={finish} onFocus={setFocused} />
      ) : (
        <AutoMobileRecharge onDone={finish} onFocus={setFocused} />
      )}
    </div>
  );
}
