/*
 * Asks, before a store is opened, whether to go to its home page or to one product. The pasted
 * link lives in the sheet, while progress and errors belong to the `visit` passed in, which also
 * closes it. The frame with logo and cashback note is exported for other sheets about a store.
 */
import { type ReactNode, useState } from 'react';
import type { Store } from '../../../contract/shop.ts';
import { Button } from '../../kit/Button.tsx';
import { dotted } from '../../kit/dotted.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { StoreLogo } from '../StoreLogo.tsx';
import type { Offered, Visit } from './counter.ts';

interface SheetProps {
  store: Offered;
  title: string;
  onClose: () => void;
  children: ReactNode;
}

/**
 * Everything except the store goes on to `Sheet` as it is. A store without a cashback text gets
 * the plain word, so the note is not left with the domain alone.
 */
export const StoreSheet = ({ store, ...sheet }: SheetProps) => (
  <Sheet
    {...sheet}
    icon={<StoreLogo store={store} size={44} />}
    note={dotted(store.cb_text || 'Cashback', store.domain)}
  />
);

/**
 * An empty field is a valid answer: `go` then gets an empty text, and the button says "Open the
 * store".
 */
export function ProductSheet({ store, visit }: { store: Store; visit: Visit }) {
  const [page, setPage] = useState('');
  return (
    <StoreSheet store={store} title={store.name} onClose={visit.close}>
      <form
        className="grid grid-cols-1 gap-4"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load the page anew.
          event.preventDefault();
          // `opening` is 0 when no store is being opened. Enter in the field can submit as well as
          // the button, so a second start is stopped here too.
          if (!visit.opening) visit.go(store, page);
        }}
      >
        <p className="text-dense text-soft">
          Open the store home page, or paste the link of a product from {store.domain} to go straight to it.
        </p>
        <TextField
          label="Product link (optional)"
          inputMode="url"
          autoComplete="off"
          autoCapitalize="none"
          placeholder={`https://${store.domain}/...`}
          value={page}
          onChange={setPage}
        />
        <ErrorBox msg={visit.error} />
        <Button type="submit" size="large" busy={visit.opening !== 0}>
          {page.trim() ? 'Open this page' : 'Open the store'}
        </Button>
      </form>
    </StoreSheet>
  );
}
