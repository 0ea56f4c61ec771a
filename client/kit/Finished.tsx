import { Button } from './Button.tsx';
import { ErrorBox, SuccessBox } from './MessageBox.tsx';

interface Props {
  told: string;
  /** In its place, what somebody else has done first. */
  err?: string;
  onClose: () => void;
}

/** What a dialog shows in place of its form once there is nothing left to do. */
export const Finished = ({ told, err, onClose }: Props) => (
  <div className="grid grid-cols-1 gap-4">
    <ErrorBox msg={err} />
    <SuccessBox msg={told} />
    <Button kind="plain" autoFocus onClick={onClose}>
      Close
    </Button>
  </div>
);
