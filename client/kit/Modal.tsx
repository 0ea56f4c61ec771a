import type { ReactNode } from 'react';
import { Sheet } from './Sheet.tsx';

/** A sheet that brings its own heading. */
export const Modal = ({ children, onClose }: { children: ReactNode; onClose: () => void }) => (
  <Sheet label="Details" onClose={onClose}>
    {children}
  </Sheet>
);
