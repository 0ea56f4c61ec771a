import { Download } from 'lucide-react';
import type { ReactNode } from 'react';
import { ANDROID_APP, clientSettings } from '../frame/settings.ts';
import { buttonLook } from '../kit/Button.tsx';

/** Stays away while this installation has no package to offer. */
export const AndroidLink = ({ kind, children }: { kind?: 'plain' | 'quiet'; children: ReactNode }) =>
  clientSettings().android_app && (
    <a {...ANDROID_APP} className={buttonLook({ ...(kind && { kind }), size: 'large' })}>
      <Download aria-hidden className="size-5" />
      {children}
    </a>
  );
