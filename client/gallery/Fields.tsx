/*
 * Shows the input pieces of the kit in four groups, each a small component with its own state, so
 * typing in one group redraws that group and leaves the others alone. Inside a group several
 * pieces often share one state value, which shows that they follow their `value` prop and keep
 * nothing different of their own. Pieces that demonstrate a fixed condition, such as an error or a
 * disabled field, get a constant value and an empty `onChange`. No value is sent or stored, so all
 * of them start afresh when the page is mounted again.
 */
import { Contact, Fingerprint, Landmark, Wallet } from 'lucide-react';
import { useState } from 'react';
import { AmountField } from '../kit/AmountField.tsx';
import { Button } from '../kit/Button.tsx';
import { Checkbox } from '../kit/Checkbox.tsx';
import { Chip, Chips } from '../kit/Chips.tsx';
import { Choices } from '../kit/Choices.tsx';
import { CodeField } from '../kit/CodeField.tsx';
import { DateRangeFilter } from '../kit/DateRangeFilter.tsx';
import { todayIso } from '../kit/dates.ts';
import { FileField } from '../kit/FileField.tsx';
import { IconButton } from '../kit/IconButton.tsx';
import { NumberPad } from '../kit/NumberPad.tsx';
import { PasswordField } from '../kit/PasswordField.tsx';
import { PinDots } from '../kit/PinDots.tsx';
import { SearchField } from '../kit/SearchField.tsx';
import { SelectChip } from '../kit/SelectChip.tsx';
import { SelectField } from '../kit/SelectField.tsx';
import { Switch } from '../kit/Switch.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { TextArea } from '../kit/TextArea.tsx';
import { TextField } from '../kit/TextField.tsx';
import { Shown } from './Shown.tsx';

/**
 * Holds no state itself; each group is a component of its own because the hooks it needs belong to
 * a component. The groups are function declarations further down, which are hoisted, so the order
 * in the file does not matter.
 */
export const Fields = () => (
  <>
    <Shown title="Fields">
      <Texts />
    </Shown>
    <Shown title="Amounts, codes and PINs">
      <Numbers />
    </Shown>
    <Shown title="Choosing">
      <Choosing />
    </Shown>
    <Shown title="Finding">
      <Finding />
    </Shown>
  </>
);

/**
 * The fields with a constant `value` and an empty `onChange` are controlled by that constant: what
 * is typed into them is not taken over. That keeps the error sample in its state, where `SBIN00`
 * has 6 characters against the 11 that the message asks for.
 */
function Texts() {
  // Shared by the mobile number and the message: what is typed into one appears in the other as
  // well.
  const [text, setText] = useState('');
  // Null means that no file is chosen yet. The file stays in memory as the browser's `File` object
  // and is read by nothing in this component.
  const [file, setFile] = useState<File | null>(null);
  return (
    <>
      <TextField
        label="Mobile number"
        prefix="+91"
        inputMode="numeric"
        placeholder="10 digit number"
        value={text}
        onChange={setText}
        end={<IconButton icon={Contact} label="Contacts" className="text-brand" />}
      />
      <TextField label="Shop name" value="Corner Shop" onChange={() => {}} hint="Stands on every receipt." />
      <TextField label="IFSC" value="SBIN00" onChange={() => {}} error="An IFSC has 11 characters." />
      <TextField label="User name" value="RT5820417" onChange={() => {}} disabled />
      <SelectField
        label="Circle"
        value=""
        onChange={() => {}}
        placeholder="Choose a circle"
        options={['Kolkata', 'West Bengal']}
      />
      <PasswordField label="Password" value="secret-word" onChange={() => {}} />
      <FileField
        label="Photo of the deposit slip"
        file={file}
        onChange={setFile}
        hint="JPEG or PNG, up to 5 MB"
      />
      <TextArea label="Message" value={text} onChange={setText} placeholder="What went wrong?" />
    </>
  );
}

/**
 * `pin` drives three pieces at once: the secret code field, the dots and the number pad. The pad
 * appends first and cuts afterwards, so `12` and a 3 give `123`, while a fifth digit after `1234`
 * is dropped and the first four stay. Deleting from an empty PIN leaves it empty, since `slice(0,
 * -1)` of an empty string is empty. The 4 in that cut must agree with the `length` of the code
 * field. The error texts are fixed and stay whatever is typed.
 */
function Numbers() {
  // Amount, code and PIN are text and not numbers: a leading zero survives, and a half-typed or
  // empty value can be held as it is.
  const [amount, setAmount] = useState('299');
  const [code, setCode] = useState('482');
  // Starts half filled, so that the dots and the code field show filled and empty places together.
  const [pin, setPin] = useState('12');
  return (
    <>
      <AmountField
        label="Amount"
        value={amount}
        onChange={setAmount}
        end={<Button size="large">Proceed</Button>}
      />
      <AmountField
        label="Amount to withdraw"
        paise
        value=""
        onChange={() => {}}
        error="Enter at least ₹100."
      />
      <CodeField label="Code from your phone" value={code} onChange={setCode} hint="Sent to 98765 43210" />
      <CodeField
        label="Transaction PIN"
        secret
        length={4}
        value={pin}
        onChange={setPin}
        error="Wrong Transaction PIN!"
      />
      <PinDots filled={pin.length} />
      <NumberPad
        onDigit={(digit) => setPin((pin + digit).slice(0, 4))}
        onDelete={() => setPin(pin.slice(0, -1))}
        extra={{ icon: Fingerprint, label: 'Use fingerprint', onPress: () => {} }}
      />
    </>
  );
}

/**
 * Every option's `value` has to be in the union type of its state, also the disabled `bank`, or
 * the types no longer fit.
 */
function Choosing() {
  // One flag for four controls: two show it and two show its opposite, so a checked and an
  // unchecked one are in view at any time. At the start App lock is on and Shop is off; switching
  // Shop on passes `true`, stores `false`, and App lock goes off with it.
  const [on, setOn] = useState(true);
  const [method, setMethod] = useState<'wallet' | 'upi' | 'bank'>('wallet');
  const [amount, setAmount] = useState<'100' | '200' | '500'>('200');
  const [tab, setTab] = useState<'offers' | 'plans'>('plans');
  return (
    <>
      <Tabs
        label="Plans"
        value={tab}
        onChange={setTab}
        tabs={[
          { value: 'offers', label: 'Offers', count: 2 },
          { value: 'plans', label: 'Browse plans', count: 64 },
        ]}
      />
      <Choices
        label="Pay with"
        value={method}
        onChange={setMethod}
        options={[
          {
            value: 'wallet',
            label: 'Wallet',
            icon: <Wallet className="size-5 text-brand" />,
            end: '₹12,480.50',
          },
          { value: 'upi', label: 'UPI', note: 'Any UPI app' },
          {
            value: 'bank',
            label: 'Net banking',
            note: 'Not available right now',
            icon: <Landmark className="size-5" />,
            disabled: true,
          },
        ]}
      />
      <Choices
        label="Choose an amount"
        columns={3}
        value={amount}
        onChange={setAmount}
        options={[
          { value: '100', label: '₹100' },
          { value: '200', label: '₹200' },
          { value: '500', label: '₹500' },
        ]}
      />
      <div>
        <Switch
          label="App lock"
          hint="Asks for your fingerprint when the app opens"
          checked={on}
          onChange={setOn}
        />
        <Switch label="Shop" checked={!on} onChange={(next) => setOn(!next)} />
        <Switch label="Switched off for everybody" checked={false} onChange={() => {}} disabled />
        <Checkbox label="Remember this device" checked={on} onChange={setOn} />
        <Checkbox label="I have read the terms" checked={!on} onChange={(next) => setOn(!next)} />
      </div>
    </>
  );
}

/**
 * The two plan chips have a fixed `selected` and empty handlers, so pressing them changes nothing;
 * the search text, the status and the two dates do follow the input. Nothing is filtered by them
 * here.
 */
function Finding() {
  const [text, setText] = useState('28 days');
  const [status, setStatus] = useState('');
  // `todayIso` is handed over without being called: React calls it for the first render and
  // ignores it later. Both ends of the range begin with the same day, and a page left open past
  // midnight keeps the day it started with.
  const [from, setFrom] = useState(todayIso);
  const [to, setTo] = useState(todayIso);
  return (
    <>
      <SearchField placeholder="Search by price or benefit" value={text} onChange={setText} />
      <Chips label="Kind of plan">
        <Chip selected onClick={() => {}} count={12}>
          Popular
        </Chip>
        <Chip selected={false} onClick={() => {}} count={18}>
          Data
        </Chip>
        <SelectChip
          label="Status"
          any="Any status"
          value={status}
          onChange={setStatus}
          options={['success', 'pending', 'failed']}
        />
      </Chips>
      <DateRangeFilter from={from} to={to} setFrom={setFrom} setTo={setTo} onGo={() => {}} />
    </>
  );
}
