/*
 * Shows the activation form of the UPI ATM service, or a list of what the profile still lacks.
 * Name, PAN, gender and mobile are shown for reading, while date of birth and city start from the
 * profile and can be edited. ActivationCard gets the fee, a step that fetches the location and the
 * request to send; onDone is handed to it to tell the caller.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import type { AtmStatus } from '../../../contract/banking.ts';
import { useAuth } from '../../frame/session.tsx';
import { Badge } from '../../kit/Badge.tsx';
import { buttonLook } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { DateField } from '../../kit/DateField.tsx';
import { todayIso } from '../../kit/dates.ts';
import { Facts } from '../../kit/Facts.tsx';
import { formatMoney } from '../../kit/format.ts';
import { TextField } from '../../kit/TextField.tsx';
import { ActivationCard } from '../../paying/ActivationCard.tsx';
import { FeeLine } from '../../paying/FeeLine.tsx';
import { buying } from '../../paying/purchase.ts';
import { currentLocation, type Position } from '../location.ts';

const TITLE = 'Activate UPI ATM';
/**
 * Shared by the form and the card for an incomplete profile, so both name the fee alike.
 */
const FEE = { label: 'One-time activation', note: 'Debited from your wallet, then the service starts' };
/**
 * A code other than these three gives undefined for the Gender row.
 */
const GENDERS: Record<string, string> = { M: 'Male', F: 'Female', O: 'Other' };

export function AtmActivation({ status, onDone }: { status: AtmStatus; onDone: () => void }) {
  const { profile, activation_fee } = status;
  // The profile only seeds these two fields on the first render. A later status with another date
  // or city does not overwrite what has been typed.
  const [dob, setDob] = useState(profile.dob);
  const [city, setCity] = useState(profile.city);
  // Stays undefined until prepare has stored a location. Spreading undefined adds no keys, and
  // send is built anew on each render, so it carries the position from the render that follows.
  const [position, setPosition] = useState<Position>();
  // Before the identity check the card below leads there, and the profile is filled by it.
  const { user } = useAuth();
  // Both conditions must hold: gaps in the profile alone still lead to the activation card.
  if (status.missing_profile.length > 0 && user?.kyc_status === 'Completed')
    return <ProfileFirst {...status} />;
  // Activation stays disabled without a date or with a city under two characters after trimming,
  // so " a " does not pass. Typing also drops whatever is not an unaccented letter, space, dot,
  // apostrophe or hyphen: "Pune 41" becomes "Pune ".
  return (
    <ActivationCard
      title={TITLE}
      text="These details are used to register you. They must be exactly as on your PAN card. If anything is wrong, write to support before you activate."
      fee={activation_fee}
      feeLabel={FEE.label}
      feeNote={FEE.note}
      action={TITLE}
      disabled={!dob || city.trim().length < 2}
      prepare={async () => setPosition(await currentLocation())}
      pin={{ title: TITLE, lines: [['Service', 'UPI ATM']] }}
      send={buying('upiatm', 'onboard', { ...position, city, dob, terms_agree: 'Y' })}
      onDone={onDone}
    >
      <Facts
        rows={[
          ['Name', profile.name],
          ['PAN', profile.pan],
          ['Gender', GENDERS[profile.gender]],
          ['Mobile', profile.mobile],
        ]}
      />
      <DateField
        label="Date of birth (exactly as on your PAN card)"
        max={todayIso()}
        value={dob}
        onChange={setDob}
      />
      <TextField
        label="Your city / town"
        maxLength={59}
        autoCapitalize="words"
        value={city}
        onChange={(typed) => setCity(typed.replace(/[^A-Za-z .'-]/g, ''))}
      />
      <p className="text-faint text-sm">
        By activating you agree that your PAN, Aadhaar, mobile and address are shared with our service partner
        to register you as an agent.
      </p>
    </ActivationCard>
  );
}

/**
 * Offers no activation, just the missing labels and the way to the profile. The labels serve as
 * React keys, so they must differ from one another. A fee of 0 reads "Free".
 */
const ProfileFirst = ({ activation_fee, missing_profile }: AtmStatus) => (
  <Card title={TITLE}>
    <div className="grid gap-3">
      <FeeLine {...FEE}>{Number(activation_fee) > 0 ? formatMoney(activation_fee) : 'Free'}</FeeLine>
      <p className="font-semibold">Complete your profile first</p>
      <p className="flex flex-wrap gap-1.5">
        {missing_profile.map((label) => (
          <Badge key={label} tone="wait">
            {label}
          </Badge>
        ))}
      </p>
      <Link to="/user/profile" className={buttonLook({ size: 'large', full: true })}>
        Open profile
      </Link>
    </div>
  </Card>
);
