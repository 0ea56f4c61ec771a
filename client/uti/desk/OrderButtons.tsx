/*
 * Decides which actions the office is offered for one order and carries them out. The choice
 * follows from the service, the order's state and the rights of the signed-in user; `RowButtons`
 * drops the entries that came out as `false`. Checks and look-ups run through `act`, while a
 * forced change of state goes through `ask` as a question first. Sheets are not drawn here but
 * handed to the caller through `show`.
 */
import type { ReactNode } from 'react';
import type { OrderService, Pan2Tracked, ServiceOrder } from '../../../contract/uti.ts';
import { tapStillCounts } from '../../frame/last-tap.ts';
import { usePermission } from '../../frame/session.tsx';
import { Button, buttonLook } from '../../kit/Button.tsx';
import type { Deeds } from '../../office/useDeeds.tsx';
import { callAdmin, told } from '../../shell/callAdmin.ts';
import { useDecides } from './asking.ts';
import { forceService, stateOf } from './decisions.ts';
import { ApplicationDetails, ProviderStatus } from './sheets.tsx';

export type Shown = { title: string; note?: string; children: ReactNode };

/**
 * The label is also the React key, so it must be unique within a row. Without a `kind` the button
 * is plain.
 */
type Deed = readonly [label: string, onClick: () => unknown, kind?: 'danger'];

/** The buttons of a row; what is false is not offered. */
export const RowButtons = ({ busy, of }: { busy: boolean; of: (Deed | false)[] }) =>
  of
    .filter((deed) => deed !== false)
    .map(([label, onClick, kind]) => (
      <Button key={label} kind={kind ?? 'plain'} size="small" disabled={busy} onClick={onClick}>
        {label}
      </Button>
    ));

interface Props {
  service: OrderService;
  order: ServiceOrder;
  deeds: Pick<Deeds, 'act' | 'ask' | 'busy'>;
  show: (sheet: Shown) => void;
}

/**
 * For a pending 'uti' order an administrator who may check sees Check status, Details, Make
 * success and Refund. Once it succeeds, Check status and Make success give way to Track and
 * Receipt, and to the objection button if that right is given.
 */
export function OrderButtons({ service, order, deeds: { act, ask, busy }, show }: Props) {
  const [decides, may] = [useDecides(), usePermission()];
  const { id, name, order_id } = order;
  // `stateOf` counts an objection as a success, so the objection itself has to be read from the
  // raw status. 'Objection' gives the state 'success' and the button 'Clear objection'.
  const [state, objected] = [stateOf(order), /^objection$/i.test(order.status)];
  const [pan2, checks] = [service === 'uti', may('check_status')];
  const confirmed = pan2 && state === 'success';

  // The sheet opens after the answer is there; a failed call rejects to `act` and opens none.
  async function track() {
    const found = await callAdmin<Pan2Tracked>('uti_track', { id });
    show({ title: 'Status at the provider', children: <ProviderStatus order={order} found={found} /> });
  }

  async function receipt() {
    const { url } = await callAdmin<{ url: string }>('uti_receipt', { id });
    if (!url) throw new Error('The provider gave no receipt link.');
    // Browsers allow a new window for a short time after a tap, and the answer may take longer
    // than that. The sheet then offers a link, whose own tap opens the receipt.
    if (tapStillCounts()) return void window.open(url, '_blank', 'noreferrer');
    const open = (
      <a href={url} target="_blank" rel="noreferrer" className={buttonLook({ full: true })}>
        Open
      </a>
    );
    show({ title: 'The receipt is ready', note: order_id, children: open });
  }

  const details = () => show({ title: name, note: order_id, children: <ApplicationDetails id={id} /> });
  // Sends the opposite of what this row shows: '0' takes an objection away, '1' sets it.
  const objection = () => told('uti_objection', { id, on: objected ? '0' : '1' });
  return (
    <RowButtons
      busy={busy}
      of={[
        checks &&
          state === 'pending' && ['Check status', () => act(() => told('svc_check', { service, id }))],
        pan2 && decides && ['Details', details],
        confirmed && checks && ['Track', () => act(track)],
        confirmed && checks && ['Receipt', () => act(receipt)],
        confirmed &&
          may('uti_objection') && [objected ? 'Clear objection' : 'Mark objection', () => act(objection)],
        decides &&
          state !== 'success' && ['Make success', () => ask(forceService(service, order, 'success'))],
        decides &&
          state !== 'failed' && [
            pan2 ? 'Refund' : 'Make failed',
            () => ask(forceService(service, order, 'failed')),
            'danger',
          ],
      ]}
    />
  );
}
