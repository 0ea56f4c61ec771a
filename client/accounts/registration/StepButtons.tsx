/*
 * Puts a plain Back button beside the step's submit button, which has no click handler here: the
 * pair must stand inside the form whose onSubmit does the work.
 */
import { CLASS } from '../../frame/classes.ts';
import { Button } from '../../kit/Button.tsx';
import { AuthButton } from '../signed-out/pieces.tsx';

interface Props {
  onBack: () => void;
  /**
   * Reaches the submit button only; Back takes no notice of it.
   */
  busy?: boolean;
  /** What the step's own button says. */
  children: string;
}

export const StepButtons = ({ onBack, busy, children }: Props) => (
  <div className="flex gap-3">
    <Button kind="plain" size="large" onClick={onBack} className={CLASS.stepBack}>
      Back
    </Button>
    <AuthButton type="submit" busy={busy}>
      {children}
    </AuthButton>
  </div>
);
