/*
 * Lets the customer choose between the wallet and the gateways on offer, and explains what a
 * gateway means for the recharge. The choice is held by the caller's pay methods: choose reports a
 * click, and the gateway that comes back decides what is selected and whether fees and terms
 * appear.
 */
import { type AddMoneyMethod, costlyWays } from '../../../contract/top-ups.ts';
import { Choices } from '../../kit/Choices.tsx';
import { formatMoney } from '../../kit/format.ts';
import { type PayMethods, WALLET } from './usePayMethods.ts';

function Fees({ of }: { of: AddMoneyMethod }) {
  // The first way whose fee still leaves enough; the warning below advises it by name.
  const enough = of.fees?.find(({ too_much }) => !too_much);
  return costlyWays(of).map(({ by, percent, too_much }) => (
    <p
      key={by}
      className={too_much ? 'rounded-field bg-wait-tint px-3 py-2 text-dense' : 'text-sm text-soft'}
    >
      <b className="font-semibold">
        {by}: {percent} % fee
      </b>
      {too_much
        ? `, which leaves too little for this recharge. The money would only be added to your wallet. Pay by ${enough?.by}.`
        : ', taken from your commission.'}
    </p>
  ));
}

export function PayWithChooser({ of, balance }: { of: PayMethods; balance: unknown }) {
  const { methods, gateway, minutes, choose } = of;
  // With no gateway on offer the wallet is the only way, so there is nothing to choose.
  if (methods.length === 0) return null;
  // A balance that is not known yet is left out of the note.
  const held = balance === undefined ? '' : `Balance ${formatMoney(balance)} · `;
  return (
    <div className="grid grid-cols-1 gap-2">
      <Choices
        label="Pay with"
        value={gateway?.id ?? WALLET}
        onChange={choose}
        options={[
          { value: WALLET, label: 'Wallet', note: `${held}PIN or fingerprint` },
          ...methods.map(({ id, name, desc }) => ({ value: id, label: name, note: desc })),
        ]}
      />
      {gateway && (
        <>
          <Fees of={gateway} />
          <p className="text-sm text-soft">
            You pay the full recharge amount with {gateway.name}; your commission is added to your wallet. The
            recharge is done only after the payment is confirmed (within {minutes} minutes). If the payment is
            confirmed later, the money is added to your wallet but the recharge is not done.
          </p>
        </>
      )}
    </div>
  );
}
