/*
 * Draws the form with which a leader creates a user below him, and sends it. The typed values live
 * in a draft that the caller holds, while account types, standard rates and the leader's own rates
 * are loaded first and spread into Form. Two values are derived on each render and not stored: the
 * type when there is a single choice, and the rate while it is untouched. Sending merges these
 * into the draft, and only a successful answer empties it and reports the new username.
 */
import { Contact, IdCard, type LucideIcon, MapPin, Percent, UserPlus, Users } from 'lucide-react';
import type { ReactNode } from 'react';
import { digits_of } from '../../../contract/digits.ts';
import { all_states } from '../../../contract/indian-states.ts';
import type { CreateOptions } from '../../../contract/team.ts';
import { useAuth } from '../../frame/session.tsx';
import { NEW_MEMBER_DRAFT } from '../../frame/unfinished.ts';
import { useDraft } from '../../frame/useDraft.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Choices } from '../../kit/Choices.tsx';
import { todayIso } from '../../kit/dates.ts';
import { IconTile } from '../../kit/Icon.tsx';
import { Loaded } from '../../kit/Loaded.tsx';
import { ErrorBox, WarningBox } from '../../kit/MessageBox.tsx';
import { MobileField } from '../../kit/MobileField.tsx';
import { personName } from '../../kit/people.ts';
import { randomHex } from '../../kit/randomHex.ts';
import { SelectField } from '../../kit/SelectField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { lookOf } from './looks.tsx';
import { NsdlRateField } from './NsdlRateField.tsx';
import { callTeam, useCreateOptions } from './useTeam.ts';

/**
 * The empty form and also the list of its fields: Person and the keys that field() accepts come
 * from it. Gender starts with a value because its select has no placeholder. The rate is missing
 * on purpose here, since undefined is what makes the standard one show.
 */
const NOBODY = {
  usertype: '',
  owner_name: '',
  shop_name: '',
  mobile_no: '',
  email_id: '',
  dob: '',
  gender: 'Male',
  pan_no: '',
  uid_no: '',
  address: '',
  state: '',
  pin_code: '',
};

/**
 * Built once when the module loads. The id is what is stored and sent, the name is only for
 * reading.
 */
const STATES = all_states().map(({ id, name }) => ({ value: id, label: personName(name) }));

/**
 * Fixes the limit in advance, because field() calls its cleaner with the typed text alone.
 */
const digits = (most: number) => (typed: string) => digits_of(typed, most);
/**
 * Spaces go before the cut to ten: 'abcde 1234f' becomes 'ABCDE1234F', whereas cutting first would
 * lose its last letter.
 */
const pan = (typed: string) => typed.replace(/\s/g, '').toUpperCase().slice(0, 10);

/** Without a rate it is the standard one of the type. */
type Person = typeof NOBODY & { p_nsdl?: string };

/** The page holds it, so that a look at the team doesn't empty the form. */
export const useNewMember = () =>
  useDraft<Person>(NEW_MEMBER_DRAFT, NOBODY, { unkept: ['pan_no', 'uid_no'] });

type Props = { draft: ReturnType<typeof useNewMember>; onCreated: (username: string) => void };

/**
 * Loading sits outside Form, so Form can count on its options from its first render and needs no
 * case for missing ones.
 */
export const CreateUserForm = (props: Props) => (
  <Loaded of={useCreateOptions()}>{(options) => <Form {...props} {...options} />}</Loaded>
);

function Form({ draft, usertypes, defaults, my_rates, onCreated }: Props & CreateOptions) {
  const [person, setPerson] = draft;
  // A distributor has one type to choose from.
  const usertype = person.usertype || (usertypes.length === 1 ? usertypes[0]! : '');
  // Untouched is undefined and shows the standard rate, but an emptied field is '' and stays
  // empty, because ?? lets '' through. With a standard of 72, typing 75 gives '75' and clearing
  // gives ''. Choosing another type sets it back to undefined, so a rate typed for the former type
  // doesn't carry over. A type without a standard gives '' and not the text 'undefined'.
  const p_nsdl = person.p_nsdl ?? String(defaults[usertype]?.p_nsdl || '');
  const { err, busy, run } = useAction();
  const { user } = useAuth();

  // The props that the inputs share, spread after their labels. Without a cleaner, String passes
  // the text on as it is.
  const field = (key: keyof typeof NOBODY, clean: (typed: string) => string = String) => ({
    required: true,
    autoComplete: 'off',
    value: person[key],
    // Cleaning happens before storing, so the field shows the same text that will be sent.
    onChange: (typed: string) => setPerson({ ...person, [key]: clean(typed) }),
  });

  // Called through run, which supplies the err and busy shown at the foot of the form.
  async function create() {
    // The derived type and rate come after the spread to win over the draft, which may still hold
    // '' and undefined although the form shows values. The confirmation is drawn anew for each
    // submission.
    const { username } = await callTeam<{ username: string }>('create', {
      ...person,
      usertype,
      p_nsdl,
      confirmation: randomHex(16),
    });
    // Reached only when the call did not throw, so a refused form keeps what was typed. It is
    // emptied before the caller is told, who may then leave this page.
    setPerson(NOBODY);
    onCreated(username);
  }

  return (
    <form
      className="grid grid-cols-1 gap-3"
      onSubmit={(event) => {
        // Without this the browser would send the form itself and load the page anew.
        event.preventDefault();
        void run(create);
      }}
    >
      <Section icon={Users} title="Account type" text="Pick what kind of user you are adding." whole>
        <Choices
          label="Type"
          value={usertype}
          onChange={(usertype) => setPerson({ ...person, usertype, p_nsdl: undefined })}
          options={usertypes.map((value) => {
            // The words, icon and colour are for display; what is chosen and sent remains the bare
            // type.
            const { label, about, icon, color } = lookOf(value);
            return { value, label, note: about, icon: <IconTile icon={icon} color={color} size={36} /> };
          })}
        />
        {usertype === 'apipartner' && (
          <div className="mt-3">
            <WarningBox>
              An API partner starts without a plan, and can buy nothing until he has one.{' '}
              {user?.usertype === 'mainadmin'
                ? 'Give him one with “Edit” under Users, once he is created.'
                : 'Ask the office to give him a plan once he is created.'}
            </WarningBox>
          </div>
        )}
      </Section>
      <Section icon={Contact} title="Personal details" text="The name and contact the user will log in with.">
        <TextField label="Full name" autoCapitalize="words" {...field('owner_name')} />
        <TextField label="Shop name" autoCapitalize="words" {...field('shop_name')} />
        <MobileField label="Mobile" {...field('mobile_no')} />
        <TextField label="Email" type="email" {...field('email_id')} />
        <TextField label="Date of birth" type="date" min="1900-01-01" max={todayIso()} {...field('dob')} />
        <SelectField label="Gender" options={['Male', 'Female']} {...field('gender')} />
      </Section>
      <Section icon={IdCard} title="Identity" text="PAN and Aadhaar of the user.">
        <TextField label="PAN" autoCapitalize="characters" {...field('pan_no', pan)} />
        <TextField label="Aadhaar" inputMode="numeric" {...field('uid_no', digits(12))} />
      </Section>
      <Section icon={MapPin} title="Address" text="Where the user or the shop is.">
        <TextField label="Address" className="col-span-full" {...field('address')} />
        <SelectField label="State" placeholder="Select" options={STATES} {...field('state')} />
        <TextField label="PIN code" inputMode="numeric" {...field('pin_code', digits(6))} />
      </Section>
      <Section
        icon={Percent}
        title="Rate for this user"
        text="Filled in with the standard rate for this user type. It must be above your own rate, that gap is your margin. The plan sets all other prices."
      >
        <NsdlRateField
          strict
          rate={p_nsdl}
          onChange={(p_nsdl) => setPerson({ ...person, p_nsdl })}
          mine={my_rates.p_nsdl}
        />
      </Section>
      {/* Beside the button: the top of the form is three screens away. */}
      <ErrorBox msg={err} />
      <div className="grid items-center gap-3 wide:flex wide:justify-between">
        <p className="text-sm text-soft">
          {usertype
            ? 'Login ID, password and PIN are sent to the user by SMS.'
            : 'Choose the account type at the top first.'}
        </p>
        <Button type="submit" size="large" icon={UserPlus} busy={busy} disabled={!usertype}>
          Create user
        </Button>
      </div>
    </form>
  );
}

interface SectionProps {
  icon: LucideIcon;
  title: string;
  text: string;
  /** Its content does not stand in two columns. */
  whole?: boolean;
  children: ReactNode;
}

/**
 * The inner grid puts fields side by side on wide screens. With whole it is left off, so the type
 * choices and the warning below them keep the full width.
 */
const Section = ({ icon, title, text, whole, children }: SectionProps) => (
  <Card title={title} note={text} action={<IconTile icon={icon} size={36} />}>
    <div className={whole ? undefined : 'grid grid-cols-1 gap-3 wide:grid-cols-2'}>{children}</div>
  </Card>
);
