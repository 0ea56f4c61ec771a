/*
 * A card with the title, the text and the progress of the identity check. Labels and icons pair up
 * by position, and step 3 gives the title its approved colour.
 */
import { BadgeCheck, IdCard, ScanFace } from 'lucide-react';
import { Card } from '../../kit/Card.tsx';
import { Steps } from '../../kit/Steps.tsx';

const STEPS = ['Your details', 'Verify', 'Approved'];
const ICONS = [IdCard, ScanFace, BadgeCheck];

/** Where the check stands; `step` counts from 1. */
export const KycHead = ({ title, text, step }: { title: string; text: string; step: number }) => (
  <Card>
    <h2 className={`font-semibold text-xl ${step === STEPS.length ? 'text-ok' : ''}`}>{title}</h2>
    <p className="mb-4 text-dense text-soft">{text}</p>
    <Steps label="KYC steps" steps={STEPS} icons={ICONS} at={step - 1} />
  </Card>
);
