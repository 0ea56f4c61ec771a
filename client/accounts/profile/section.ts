import type { LucideIcon } from 'lucide-react';
import type { ComponentType } from 'react';
import type { Profile } from '../../../contract/profile.ts';

export interface Shown {
  profile: Profile;
  reload: () => Promise<unknown>;
}

/** A fold of the profile. It stands below the panel that it opens. */
export interface Section {
  icon: LucideIcon;
  color: string;
  title: string;
  note: string;
  Panel: ComponentType<Shown>;
}
