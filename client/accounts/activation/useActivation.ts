import { useState } from 'react';
import type { CheckoutOrder } from '../../../contract/top-ups.ts';
import { callApi, unanswered } from '../../frame/api.ts';
import { payAtCheckout } from '../../frame/checkout-web.ts';
import { useAuth } from '../../frame/session.tsx';
import { tabStorage } from '../../frame/storage.ts';

/** The order under way: after a reload it can still be asked about, by whoever it activates. */
const placeOf = (username = '') => `kavro_act_txn_${username}`;

const NOT_LOADED = 'Could not load the payment window. Check your internet and try again.';
const NOT_CONFIRMED =
  'Payment is not confirmed yet. If you have already paid, wait a minute and check again.';

interface Options {
  /** Said when the payment was made but is not confirmed yet. */
  inProgress: string;
  onActivated?: () => unknown;
}

/** The fee's way from its order to an active account. Failures are thrown, for each screen to show in its own way. */
export function useActivation({ inProgress, onActivated }: Options) {
  const place = placeOf(useAuth().user?.username);
  const [orderId, setOrderId] = useState(() => tabStorage.get(place));
  const [notice, setNotice] = useState('');
  const [atCheckout, setAtCheckout] = useState(false);
  const [activated, setActivated] = useState(false);

  async function confirm(proof: { order_id: string }, otherwise: string, meanwhile = '') {
    setNotice(meanwhile);
    const { state } = await callApi<{ state: string }>('auth', 'activation_verify', {
      ...proof,
      _quiet: true,
    }).finally(() => setNotice(''));
    if (state !== 'activated' && state !== 'active') {
      setNotice(otherwise);
      return false;
    }
    tabStorage.remove(place);
    setOrderId(null);
    setActivated(true);
    await onActivated?.();
    return true;
  }

  return {
    orderId,
    notice,
    /** The gateway's window needs the keyboard and the taps, so no dialog of ours may stand. */
    atCheckout,
    activated,
    /** For the signed-in member, or for whoever the fields name. */
    async order(fields = {}) {
      setNotice('');
      const order = await callApi<CheckoutOrder>('auth', 'activation_create', { ...fields, _quiet: true });
      tabStorage.set(place, order.order_id);
      setOrderId(order.order_id);
      return order;
    },
    /** False when the checkout was closed. */
    async pay(order: CheckoutOrder): Promise<boolean> {
      const proof = await payAtCheckout(order, {
        notLoaded: NOT_LOADED,
        description: 'Account activation',
        onOpen: () => setAtCheckout(true),
      }).finally(() => setAtCheckout(false));
      if (proof === 'cancelled') return false;
      try {
        await confirm(proof, inProgress, 'Payment received. Activating your account...');
      } catch (failure) {
        if (!unanswered(failure)) throw failure;
        setNotice(inProgress);
      }
      return true;
    },
    /** True when the account is active. */
    check: async (order_id = orderId) => order_id !== null && (await confirm({ order_id }, NOT_CONFIRMED)),
  };
}
