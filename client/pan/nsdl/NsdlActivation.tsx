/*
 * Offers the one-time activation of the NSDL service as a card: steps, fee and the purchase to
 * send go to ActivationCard, and onDone is passed through as it came.
 */
import { ActivationCard } from '../../paying/ActivationCard.tsx';
import { buying } from '../../paying/purchase.ts';

/**
 * Heads both the card and its PIN step, so the two read alike.
 */
const TITLE = 'Activate NSDL PAN service';

export const NsdlActivation = ({ fee, onDone }: { fee: string; onDone: () => void }) => (
  <ActivationCard
    title={TITLE}
    text="One-time activation, then you can apply for PAN cards for your customers."
    steps={[
      ['Fill the details', 'Name, date of birth, mobile and email'],
      ['Complete e-KYC', 'You are taken to the Protean page for Aadhaar e-KYC'],
      ['PAN is issued', 'The status and acknowledgement appear in History'],
    ]}
    fee={fee}
    pin={{ title: TITLE, lines: [['Service', 'NSDL e-KYC PAN']] }}
    send={buying('pan', 'nsdl_activate')}
    onDone={onDone}
  />
);
