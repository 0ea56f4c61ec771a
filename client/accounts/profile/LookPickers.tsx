/*
 * Two settings sections about how the app looks and behaves: the theme, and the recharge style for
 * mobile and DTH. Each is exported as a description whose Panel is a component, to be rendered by
 * whoever shows the section. The theme picker keeps its own copy of the choice, while the style
 * pickers read and write theirs through a shared hook.
 */
import { Palette, Zap } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { readTheme, setTheme, type Theme } from '../../frame/theme.ts';
import { Choices } from '../../kit/Choices.tsx';
import { type RechargeMode, useRechargeMode } from '../../recharge/recharge-mode.ts';
import type { Section } from './section.ts';

const THEMES: { value: Theme; label: string }[] = [
  { value: 'light', label: 'Light' },
  { value: 'dark', label: 'Dark' },
  { value: 'system', label: 'Same as phone' },
];

function ThemePicker() {
  // The function itself is passed, so the theme is read once on mounting and not on each render.
  const [theme, choose] = useState(readTheme);
  return (
    <Choices
      label="Choose how the app looks. It is saved on this phone."
      columns={3}
      options={THEMES}
      value={theme}
      onChange={(next) => {
        // Both calls are needed: this one hands the choice to the app, the next one moves the mark
        // in the picker, which would otherwise stay on the old option.
        setTheme(next);
        choose(next);
      }}
    />
  );
}

export const theme: Section = {
  icon: Palette,
  color: '#a21caf',
  title: 'Theme',
  note: 'Light or dark look of the app',
  Panel: ThemePicker,
};

const RechargeStylePicker = () => (
  <>
    <p className="text-dense text-soft">
      <b className="text-ink">Auto:</b> type the number and the operator, details, offers and plans appear by
      themselves. <b className="text-ink">Classic:</b> type the number, choose the operator, then tap Browse
      plans / R-Offers / Customer info yourself.
    </p>
    <div className="grid grid-cols-1 gap-4 wide:grid-cols-2">
      <StylePicker kind="mobile" title="Mobile recharge">
        Operator, circle, offers and plans for the number
      </StylePicker>
      <StylePicker kind="dth" title="DTH recharge">
        Operator, customer details and plans for the customer ID
      </StylePicker>
    </div>
  </>
);

const STYLES: { value: RechargeMode; label: string }[] = [
  { value: 'auto', label: 'Auto' },
  { value: 'classic', label: 'Classic' },
];

function StylePicker({
  kind,
  title,
  children,
}: {
  /**
   * Passed to the hook as the name of the setting, so the mobile and DTH pickers each ask for
   * their own mode.
   */
  kind: 'mobile' | 'dth';
  title: string;
  children: ReactNode;
}) {
  const [mode, setMode] = useRechargeMode(kind);
  return (
    <div className="grid content-start gap-2 rounded-field bg-sunk p-4">
      <Choices label={title} columns={2} options={STYLES} value={mode} onChange={setMode} />
      <p className="text-soft text-sm">{children}</p>
    </div>
  );
}

export const rechargeStyle: Section = {
  icon: Zap,
  color: '#b83b0a',
  title: 'Recharge style',
  note: 'Auto or classic page for mobile and DTH',
  Panel: RechargeStylePicker,
};
