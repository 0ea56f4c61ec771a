/*
 * Shows a partner his own key, callback addresses and allowed servers, provided that his account
 * may use the API. What stands on the screen comes from one loaded answer; a change goes to the
 * server first and then loads that answer anew. Fresh keys and the row waiting for its removal are
 * kept beside that answer, in the state of OwnAccess. Errors are not caught here but travel on to
 * the form or dialog that started the call.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import {
  type AllowedIp,
  type ApiInfo,
  may_use_api,
  type NewKeys,
  ONLY_FOR_PARTNERS,
} from '../../contract/partners.ts';
import { callApi } from '../frame/api.ts';
import { useAuth } from '../frame/session.tsx';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { ConfirmDialog } from '../kit/ConfirmDialog.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { SuccessBox } from '../kit/MessageBox.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { AllowedIps } from './access/AllowedIps.tsx';
import { Callbacks } from './access/Callbacks.tsx';
import { CopyField } from './access/CopyField.tsx';
import { FreshKeys, KEY_EXISTS, NewKeysForm } from './access/Keys.tsx';

const CALLBACK_FIELDS = {
  callback: { label: 'Recharge callback URL', placeholder: 'https://example.com/callback' },
  nsdl_callback_url: { label: 'NSDL PAN callback URL', placeholder: 'https://example.com/nsdl-callback' },
};

/**
 * The comma in `<Results,>` keeps the TSX parser from reading the type parameter as a tag. _quiet
 * stands after the spread, so no caller can change it through its fields.
 */
const ask = <Results,>(action: string, fields = {}) =>
  callApi<Results>('account', action, { ...fields, _quiet: true });

/** A partner's own key, callbacks and servers. */
export default function ApiAccess() {
  const { user } = useAuth();
  // OwnAccess is mounted only past this check, so api_info is not asked while user is null or may
  // not use the API.
  return user && may_use_api(user) ? <OwnAccess /> : <Card className="max-w-2xl">{ONLY_FOR_PARTNERS}</Card>;
}

function OwnAccess() {
  const info = useLoad(() => ask<ApiInfo>('api_info'));
  // Filled only by the answer of api_generate. A reload does not touch it, and it is gone when the
  // page is left.
  const [keys, setKeys] = useState<NewKeys | null>(null);
  // The row whose removal is being asked about; null means that no dialog is open.
  const [leaving, setLeaving] = useState<AllowedIp | null>(null);

  // Resolves after the reload, so a caller tells of success only then. If the call rejects, the
  // reload is skipped and the caller gets the error.
  async function change(action: string, fields: object) {
    await ask(action, fields);
    await info.reload();
  }

  async function generate(t_pin: string) {
    // Set before the reload, so that a failing reload cannot lose keys that are shown once. If the
    // call rejects, keys made earlier stay on the screen.
    setKeys(await ask<NewKeys>('api_generate', { t_pin }));
    await info.reload();
  }

  return (
    <div className="grid max-w-2xl grid-cols-1 gap-4">
      <Loaded of={info}>
        {(access) => (
          <>
            <Card title="API credentials">
              <div className="grid grid-cols-1 gap-3">
                {keys ? (
                  <>
                    <SuccessBox msg="New key generated." />
                    <FreshKeys keys={keys} />
                  </>
                ) : (
                  <p className="text-soft">
                    {access.has_key ? KEY_EXISTS : 'No key yet. Generate one below.'}
                  </p>
                )}
                <NewKeysForm
                  pinLabel="Transaction PIN (to generate a new key)"
                  action={access.has_key ? 'Regenerate key' : 'Generate key'}
                  question={access.has_key && 'A new key replaces the old one. Continue?'}
                  make={generate}
                />
                <hr className="my-1 border-line" />
                <CopyField label="API address" value={access.endpoint} />
                <p className="text-dense text-soft">
                  Send the key in the X-API-Key header, from your whitelisted server IP.
                </p>
                <Link
                  to="/api-docs"
                  className="reach justify-self-start font-semibold text-brand hover:underline"
                >
                  Open API documentation →
                </Link>
              </div>
            </Card>
            <Card title="Callback URLs">
              <Callbacks
                saved={access}
                fields={CALLBACK_FIELDS}
                action="Save callbacks"
                save={(edited) => change('api_callback', edited).then(() => 'Callback saved.')}
              />
            </Card>
            <Card title="Allowed server IPs" note="API calls are accepted only from these IP addresses.">
              <AllowedIps
                ips={access.ips}
                empty="No IP added yet."
                action="Add IP"
                add={(ip) => change('ip_add', { ip })}
                remover={(row) => (
                  <Button kind="danger" size="small" onClick={() => setLeaving(row)}>
                    Remove
                  </Button>
                )}
              />
            </Card>
          </>
        )}
      </Loaded>
      {leaving && (
        <ConfirmDialog
          title={`Remove ${leaving.ip}?`}
          action="Remove"
          danger
          onConfirm={() => change('ip_remove', { id: leaving.id })}
          onClose={() => setLeaving(null)}
        >
          Calls from this server are refused from now on.
        </ConfirmDialog>
      )}
    </div>
  );
}
