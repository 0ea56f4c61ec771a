import { Button } from './Button.tsx';
import { SuccessBox } from './MessageBox.tsx';

/** What a dialog shows in place of its form once the action is done. */
export const Finished = ({ told, onClose }: { told: string; onClose: () => void }) => (
  <div className="grid grid-cols-1 gap-4">
    <SuccessBox msg={told} />
    <Button kind="plain" autoFocus onClick={onClose}>
      Close
    </Button>
  </div>
);
