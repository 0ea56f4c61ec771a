/*
 * Asks for name, shop, email address and account type as the second step of the registration. The
 * values live in the shared flow and not in this component, so they do not depend on it staying
 * mounted. Continue hands over to step 3 through flow.goOn, and Back returns to step 1.
 */
import { Mail, Store, UserRound } from 'lucide-react';
import type { FormEvent } from 'react';
import { Choices } from '../../kit/Choices.tsx';
import { useFirstFocus } from '../signed-out/useFirstFocus.ts';
import { FormField } from './FormField.tsx';
import { StepButtons } from './StepButtons.tsx';
import { StepHeading } from './StepHeading.tsx';
import type { Registration } from './useRegistration.ts';

/**
 * "as const" keeps each value a literal type instead of a plain string, so a misspelt account type
 * can be caught when compiling.
 */
const TYPES = [
  { value: 'retailer', label: 'Retailer', note: 'Shop owner, recharge & services' },
  { value: 'distributor', label: 'Distributor', note: 'Manage your own retailers' },
  { value: 'supdistributor', label: 'Super Distributor', note: 'Manage distributors & retailers' },
] as const;

export function AboutStep({ flow }: { flow: Registration }) {
  const first = useFirstFocus();

  function onSubmit(event: FormEvent) {
    event.preventDefault();
    // Names the fields that belong to this step, so that faults in step 3, which has not been seen
    // yet, need not hold anybody up here. The account type is chosen from fixed options and is not
    // in the list.
    flow.goOn(['owner_name', 'shop_name', 'email_id'], 3);
  }

  return (
    <form onSubmit={onSubmit} noValidate className="grid gap-4">
      <StepHeading title="Tell us about you" />
      <FormField ref={first} flow={flow} name="owner_name" label="Full name" icon={UserRound} />
      <FormField flow={flow} name="shop_name" label="Shop / business name" icon={Store} />
      <FormField
        flow={flow}
        name="email_id"
        label="Email address"
        icon={Mail}
        type="email"
        autoCapitalize="none"
        spellCheck={false}
      />
      <Choices
        label="Account type"
        options={TYPES}
        value={flow.form.usertype}
        onChange={(usertype) => flow.fill({ usertype })}
      />
      <StepButtons onBack={() => flow.go(1)}>Continue</StepButtons>
    </form>
  );
}
