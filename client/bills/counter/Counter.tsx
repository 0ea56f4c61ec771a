// What both counters are made of.

import { ArrowLeft } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { without_groups } from '../../../contract/digits.ts';
import { Button, buttonLook } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { IconTile } from '../../kit/Icon.tsx';
import { ListRow } from '../../kit/ListRow.tsx';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { LoadingBlock } from '../../kit/Spinner.tsx';
import type { Tile } from '../categories.ts';
import type { BillState } from './useBill.ts';

/** `below` is the fetched bill. */
export const Counter = ({
  title,
  children,
  below,
}: {
  /**
   * Heads the card. The link above it empties just the query of the address, so each page returns
   * to its own grid.
   */
  title: string;
  children: ReactNode;
  below: ReactNode;
}) => (
  <div className="grid w-full max-w-[560px] grid-cols-1 gap-3">
    <Link
      to={{ search: '' }}
      className={`${buttonLook({ kind: 'quiet', size: 'small' })} -ml-2 justify-self-start`}
    >
      <ArrowLeft aria-hidden className="size-4" />
      All bill types
    </Link>
    <Card title={title}>
      <div className="grid grid-cols-1 gap-3">{children}</div>
    </Card>
    {below}
  </div>
);

interface ListProps<Biller> {
  /** Nothing while they load. */
  billers: Biller[] | undefined;
  /**
   * Needed because the two counters' billers keep their names in different fields, `operator_name`
   * and `name`.
   */
  nameOf: (biller: Biller) => string;
  /**
   * One icon and colour for all rows; the name is left out as each row has its own.
   */
  look: Omit<Tile, 'name'>;
  empty: string;
  /**
   * Disables the fieldset, and with it the form controls inside.
   */
  disabled?: boolean;
  onChoose: (biller: Biller) => void;
}

export function BillerList<Biller>({ billers, nameOf, look, empty, disabled, onChoose }: ListProps<Biller>) {
  // Must come before the check of the length, which would throw on undefined. It also keeps "not
  // loaded yet" apart from "nothing found".
  if (!billers) return <LoadingBlock />;
  if (billers.length === 0) return <p className="py-6 text-center text-soft">{empty}</p>;
  return (
    <fieldset disabled={disabled} aria-label="Billers" className="min-w-0 disabled:opacity-50">
      {billers.map((biller, at) => (
        <ListRow
          key={at}
          icon={<IconTile {...look} size={36} />}
          title={nameOf(biller)}
          onClick={() => onChoose(biller)}
        />
      ))}
    </fieldset>
  );
}

interface FormProps {
  biller: string;
  /**
   * Called by the "Change" button; the counter answers by clearing its biller, the typed text and
   * the bill.
   */
  onChange: () => void;
  /**
   * A `bill` takes the submit button away, `fetching` makes it busy, and `error` stands above it.
   */
  of: Pick<BillState, 'bill' | 'fetching' | 'error'>;
  /** Every field that is needed is filled. */
  ready: boolean;
  /**
   * The words on the submit button, such as "Fetch bill", or "Continue" where the form has no bill
   * to fetch.
   */
  action: string;
  onFetch: () => void;
  children: ReactNode;
}

/** The chosen biller and what he wants to know. */
export function AccountForm({ biller, onChange, of, ready, action, onFetch, children }: FormProps) {
  return (
    <form
      className="grid grid-cols-1 gap-3"
      onSubmit={(event) => {
        // Otherwise the browser would submit the form itself and load the page anew.
        event.preventDefault();
        // The button's own state is not enough: Enter in a field can submit a form that has no
        // submit button, as is the case once a bill is there. The check keeps that from fetching
        // again over the bill on display.
        if (ready && !of.bill && !of.fetching) onFetch();
      }}
    >
      <div className="flex items-center justify-between gap-3 rounded-field bg-sunk py-1.5 pr-1.5 pl-3.5">
        <b className="wrap-anywhere min-w-0 font-semibold">{biller}</b>
        <Button kind="plain" size="small" onClick={onChange}>
          Change
        </Button>
      </div>
      {children}
      <ErrorBox msg={of.error} />
      {!of.bill && (
        <Button type="submit" size="large" full busy={of.fetching} disabled={!ready}>
          {action}
        </Button>
      )}
    </form>
  );
}

/** What was typed for the biller, by field. */
export const asNumbers = (typed: Record<string, string>) =>
  Object.fromEntries(Object.entries(typed).map(([field, text]) => [field, without_groups(text)]));

/** Account numbers are neither words nor worth remembering for the next customer. */
export const AS_TYPED = { autoComplete: 'off', autoCorrect: 'off', spellCheck: false };
