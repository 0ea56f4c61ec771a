/*
 * Shows the invoice of one order, found by the id in the address. While it loads there is a
 * spinner, a failure gives the error with a way back, and otherwise the sheet is drawn below the
 * buttons for going back and printing.
 */
import { Printer } from 'lucide-react';
import { useNavigate, useParams } from 'react-router';
import { callApi } from '../frame/api.ts';
import { pageBack } from '../frame/back-button.ts';
import { inNativeShell } from '../frame/native.ts';
import { useAuth } from '../frame/session.tsx';
import { Button } from '../kit/Button.tsx';
import { ErrorBox } from '../kit/MessageBox.tsx';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { cameFromHere } from '../shell/PageHeader.tsx';
import { type InvoiceOrder, InvoiceSheet } from './invoice/InvoiceSheet.tsx';

export default function Invoice() {
  const { id } = useParams();
  const { user } = useAuth();
  const navigate = useNavigate();
  // The id is a dependency, so moving from one invoice to another on the same route loads the new
  // order.
  const { data, error, loading } = useLoad(
    () => callApi<InvoiceOrder | null>('account', 'invoice', { id, _quiet: true }),
    [id],
  );
  // Opened in a tab of its own, it leads to the list that it belongs to.
  const list = user?.usertype === 'mainadmin' ? '/admin/recharges' : '/user/reports';
  // A visitor who did not come from within the app goes to the list instead: a mainadmin to the
  // recharges, anybody else to the reports.
  const back = () => (cameFromHere() ? pageBack() : navigate(list));

  if (loading) return <LoadingBlock />;
  // An empty answer is handled like an error, so InvoiceSheet below always gets an order.
  if (error || !data) {
    return (
      <div className="grid max-w-3xl gap-4">
        <ErrorBox msg={error} />
        <Button kind="plain" className="justify-self-start" onClick={back}>
          Back
        </Button>
      </div>
    );
  }
  // The print button is left out in the native shell, as it relies on the browser's own print
  // dialog.
  return (
    <div className="max-w-3xl">
      <div className="mb-4 flex justify-between">
        <Button kind="plain" onClick={back}>
          ← Back
        </Button>
        {!inNativeShell && (
          <Button icon={Printer} onClick={() => window.print()}>
            Print
          </Button>
        )}
      </div>
      <InvoiceSheet order={data} />
    </div>
  );
}
