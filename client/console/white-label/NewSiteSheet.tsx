/*
 * Creates a white label together with its owner's account. The form keeps its values in useEdits,
 * and PinFormSheet with usePinSave sends them as wl_create. The answer goes into the created
 * state, and from then on the component draws SiteCreated with the new sign-in details instead of
 * the form.
 */
import { useState } from 'react';
import type { SignInDetails } from '../../../contract/staff.ts';
import { STATE_CHOICES } from '../../accounts/registration/states.ts';
import { MobileField } from '../../kit/MobileField.tsx';
import { NumberField } from '../../kit/NumberField.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { usePinSave } from '../../office/usePinSave.ts';
import { ShownOnce } from '../ShownOnce.tsx';
import { FieldGroup } from '../settings/FieldGroup.tsx';
import { PinFormSheet } from '../settings/PinFormSheet.tsx';
import { useEdits } from '../settings/useEdits.ts';
import { usePlanNames } from '../users/usePlanNames.ts';
import { DomainField } from './DomainField.tsx';

/**
 * Serves both as the list of starting values and as the list of what must be filled, so a name
 * added here without a field in the form would keep the button disabled for good. The split is on
 * any whitespace because the text runs over two lines.
 */
const FIELDS = `shop_name owner_name mobile_no email_id pan_no uid_no address state pin_code weburl plan_name
  p_nsdl p_coupon e_coupon`.split(/\s+/);

/**
 * Shown under both coupon rates, which are still required like every other field.
 */
const OLDER_PORTAL = 'Read by an older portal. Here the plan sets this price.';

/**
 * The answer of wl_create: the owner's sign-in details plus the domain, as SiteCreated shows them.
 */
type Created = SignInDetails & { weburl: string };

/** A site with its owner. */
export function NewSiteSheet({ onClose }: { onClose: () => void }) {
  // Every field starts as an empty string, so anything typed counts as a change, and changes alone
  // is enough to send.
  const { field, changes, count } = useEdits(Object.fromEntries(FIELDS.map((name) => [name, ''])));
  const [created, setCreated] = useState<Created>();
  const plans = usePlanNames();
  const saving = usePinSave();
  // This return stands below all the hooks, because React needs the same hooks in the same order
  // on each render.
  if (created) return <SiteCreated {...created} onClose={onClose} />;

  // Adds a length limit and switches off the browser's autofill, since the details belong to
  // another person. Fields without a limit here, such as the rates, use field directly.
  const text = (name: string, maxLength: number) => ({ ...field(name), maxLength, autoComplete: 'off' });
  // ready asks for each name in FIELDS a change that is not blank: a shop name of two spaces trims
  // to an empty string and keeps the form from being sent. Once ready is true, changes therefore
  // holds all the fields.
  return (
    <PinFormSheet
      title="New white label"
      note="Every field is needed. The site starts with the main site’s fees and prices."
      of={saving}
      action="Create white label"
      ready={FIELDS.every((name) => changes[name]?.trim())}
      edited={count > 0}
      onSave={() => saving.save<Created>('wl_create', changes, setCreated)}
      onClose={onClose}
    >
      <FieldGroup title="Owner" className="wide:grid-cols-3">
        <TextField label="Company / shop name" {...text('shop_name', 150)} />
        <TextField label="Owner name" {...text('owner_name', 150)} />
        <MobileField label="Mobile (unique)" {...field('mobile_no')} />
        <TextField label="E-mail (unique)" type="email" {...text('email_id', 254)} />
        <TextField label="PAN (unique)" autoCapitalize="characters" {...text('pan_no', 10)} />
        <NumberField label="Aadhaar (unique)" form="digits" {...text('uid_no', 12)} />
        <TextField label="Address" {...text('address', 1000)} />
        <SelectField label="State" placeholder="Select" options={STATE_CHOICES} {...field('state')} />
        <NumberField label="PIN code" form="digits" {...text('pin_code', 6)} />
      </FieldGroup>
      <FieldGroup title="Site and what its owner pays" className="wide:grid-cols-3">
        <DomainField className="wide:col-span-2" {...field('weburl')} />
        <SelectField
          label="Plan"
          placeholder="Select plan"
          options={plans.names}
          error={plans.error}
          {...field('plan_name')}
        />
        <NumberField label="NSDL e-KYC PAN rate" {...field('p_nsdl')} />
        <NumberField label="P-coupon rate" hint={OLDER_PORTAL} {...field('p_coupon')} />
        <NumberField label="E-coupon rate" hint={OLDER_PORTAL} {...field('e_coupon')} />
      </FieldGroup>
    </PinFormSheet>
  );
}

/**
 * The password and PIN live only in the state of NewSiteSheet, so they are gone from the screen
 * once the sheet is closed.
 */
const SiteCreated = ({ weburl, username, password, pin, onClose }: Created & { onClose: () => void }) => (
  <ShownOnce
    title="White label created"
    warning="Copy these now. They are also sent by SMS and are not shown again."
    lines={[
      ['Domain:', weburl],
      ['User ID:', username],
      ['Password:', password],
      ['Transaction PIN:', pin],
    ]}
    onClose={onClose}
  >
    <p className="text-dense text-soft">
      Next: point the domain's DNS to this server and add it to the same hosting; the app and{' '}
      <code>portal_api</code> folder must open on that domain.
    </p>
  </ShownOnce>
);
