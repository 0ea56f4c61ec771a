/*
 * Draws the Protean logo, with the name in letters as its fallback, and the hand-over screen that
 * carries it.
 */
import { ImageWithFallback } from '../../logos/Logo.tsx';
import { HandOver } from '../../paying/HandOver.tsx';

export const ProteanMark = () => (
  <ImageWithFallback
    src="/brand/protean-logo.png"
    className="h-10 w-auto"
    fallback={
      <span className="font-bold text-xl leading-tight">
        protean <small className="block font-normal text-faint text-xs">eGov Technologies</small>
      </span>
    }
  />
);

/**
 * The address and onClose go on to HandOver untouched; the mark and the words are what is added
 * here.
 */
export const ToProtean = (props: { address: string; onClose: () => void }) => (
  <HandOver
    {...props}
    mark={<ProteanMark />}
    title="Opening Protean e-KYC"
    text="Taking you to the secure page to complete the e-KYC. This can take a few seconds."
  />
);
