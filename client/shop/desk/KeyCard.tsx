/*
 * Lets the office save one network's API key and run the calls that need it. Saving goes through a
 * dialog that supplies the t_pin, while the calls start at once; both share one useDeeds, so its
 * busy state and outcome serve them together. The parent decides the actions, their parameters and
 * whether a key is already saved.
 */
import { type ReactNode, useState } from 'react';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { PasswordField } from '../../kit/PasswordField.tsx';
import { useDeeds } from '../../office/useDeeds.tsx';
import type { Desk } from './desk.ts';

interface Props extends Pick<Desk, 'change'> {
  network: string;
  title: string;
  about: ReactNode;
  /**
   * While false, all the call buttons are disabled; typing a key does not change that.
   */
  saved: boolean;
  /** The action that saves the key, and how short a key it takes. */
  save: { action: string; least: number };
  /** What can be done with a saved key. */
  calls: Array<[label: string, action: string, params: object]>;
  children: ReactNode;
}

/** One network's key, its test and its reads. */
export function KeyCard({ network, title, about, saved, save, calls, change, children }: Props) {
  const [key, setKey] = useState('');
  // The label of the last call pressed. Read together with deeds.busy, it puts the busy look on
  // one button and disables the others, so labels within a card must differ.
  const [pressed, press] = useState('');
  const deeds = useDeeds(() => {});
  // An empty key gets here only when save.least is 0, and the question then speaks of keeping the
  // saved key.
  const askToSave = () =>
    deeds.ask({
      title: `${network} key`,
      question: key ? `Save this ${network} key?` : `Keep the saved ${network} key?`,
      action: 'Save key',
      async run({ t_pin }) {
        await change(save.action, { api_key: key, t_pin });
        // Empties the field only after the change went through; if it fails, the typed key stays
        // for another try.
        setKey('');
        return 'Saved.';
      },
    });
  return (
    <Card title={title} aria-label={network}>
      <div className="grid grid-cols-1 gap-3 text-dense text-soft">
        <p>{about}</p>
        <div className="flex flex-wrap items-end gap-2">
          <PasswordField
            label={`${network} API key`}
            className="flex-1 basis-56"
            value={key}
            onChange={(typed) => setKey(typed.trim())}
          />
          <Button kind="plain" disabled={key.length < save.least} onClick={askToSave} className="min-h-12">
            Save key
          </Button>
        </div>
        <div className="flex flex-wrap gap-2">
          {calls.map(([label, action, params]) => (
            <Button
              key={label}
              kind="plain"
              size="small"
              busy={deeds.busy && pressed === label}
              disabled={!saved || (deeds.busy && pressed !== label)}
              onClick={() => {
                press(label);
                deeds.act(() => change(action, params));
              }}
            >
              {label}
            </Button>
          ))}
        </div>
        {deeds.outcome}
        {children}
      </div>
      {deeds.dialog}
    </Card>
  );
}
