/*
 * Shows a switch for each service the platform sells, under the headings of `SERVICE_GROUPS`; a
 * service of a group not named there would not appear. A tap saves, loads the list again and then
 * reports, and the switch takes its position from that list. The link to the UPI ATM page and the
 * bank settings follow once the list is no longer awaited.
 */
import { Link } from 'react-router';
import { SERVICE_GROUPS, type ServiceSwitch } from '../../contract/services.ts';
import { BankSettingsCard } from '../banking/desk/BankSettingsCard.tsx';
import { Card } from '../kit/Card.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { isAwaited } from '../kit/loads.ts';
import { Outcome } from '../kit/Outcome.tsx';
import { Switch } from '../kit/Switch.tsx';
import { toast } from '../kit/toast.ts';
import { useAction } from '../kit/useAction.ts';
import { useLoad } from '../kit/useLoad.ts';
import { callAdmin } from '../shell/callAdmin.ts';

/**
 * Describes the state the service is in, not what a tap would do.
 */
const effect = (on: boolean) =>
  on
    ? 'Customers can use it'
    : 'Switched off: the menu hides it and the server refuses new orders (old history stays)';

/** What the platform sells at the moment. */
export default function AdminServices() {
  const services = useLoad(() => callAdmin<ServiceSwitch[]>('services_get', { _quiet: true }));
  // One action serves all the switches, so they share one error, shown in the card at the top, and
  // one busy state.
  const { err, busy, run } = useAction();
  // The steps run in order, and a failed save ends them: there is no reload and no message of
  // success, and the switch stays where the last loaded list has it.
  const change = ({ key, label }: ServiceSwitch, on: boolean) =>
    run(async () => {
      // Names the wanted state and does not ask for a flip, so a list that is out of date cannot
      // turn the tap into its opposite.
      await callAdmin('services_save', { key, on: on ? '1' : '0', _quiet: true });
      // The page keeps no copy of the positions. Without this reload a saved switch would still
      // show its old place.
      await services.reload();
      // It lies over the page: a message within it would push the switches away from under the finger.
      toast(`${label} is ${on ? 'ON' : 'OFF'}.`);
    });

  return (
    <div className="grid grid-cols-1 gap-3">
      <Card title="Services">
        <p className="text-dense text-soft">
          Switch a service off to stop new orders at once. Pending orders still finish and every history stays
          readable.
        </p>
        <div className="mt-3 empty:hidden">
          <Outcome err={err} />
        </div>
      </Card>
      <Loaded of={services}>
        {(list) => (
          // While one call runs no switch takes another tap. Disabling them would lose the keyboard's place.
          <div aria-busy={busy} className="grid grid-cols-1 items-start gap-3 wide:grid-cols-2">
            {SERVICE_GROUPS.map((title) => (
              <Card key={title} title={title} aria-label={title}>
                <ul className="-my-2 divide-y divide-line">
                  {list
                    .filter(({ group }) => group === title)
                    .map((service) => (
                      <li key={service.key} className="py-2">
                        <Switch
                          label={service.label}
                          hint={effect(service.on)}
                          checked={service.on}
                          onChange={(on) => change(service, on)}
                        />
                      </li>
                    ))}
                </ul>
              </Card>
            ))}
          </div>
        )}
      </Loaded>
      {!isAwaited(services) && (
        <>
          <p className="text-dense text-soft">
            UPI ATM fee, commission chart, user ids and log are on their own page:{' '}
            <Link to="/admin/upi-atm" className="reach font-medium text-brand hover:underline">
              UPI ATM settings
            </Link>
            .
          </p>
          <BankSettingsCard />
        </>
      )}
    </div>
  );
}
