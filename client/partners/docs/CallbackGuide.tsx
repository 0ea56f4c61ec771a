/*
 * Explains the request that tells a partner how a pending order ended, and shows a receiver for it
 * in two languages. The fields are a constant table, and the chosen language picks the code to
 * show.
 */
import { useState } from 'react';
import { PARTNER_SERVICES } from '../../../contract/partners.ts';
import { Card } from '../../kit/Card.tsx';
import { WarningBox } from '../../kit/MessageBox.tsx';
import { Tabs } from '../../kit/Tabs.tsx';
import { RECEIVERS } from './code.ts';
import { CodeBlock, FieldList } from './pieces.tsx';

/**
 * The services are joined as a sentence: a, b and c give "a, b or c", which needs at least two of
 * them. For sign, the three values are joined by bars in just this order: order A10001 that ended
 * with opid 77 signs "A10001|success|77".
 */
const FIELDS = [
  ['orderid', 'your orderid'],
  ['service', `${PARTNER_SERVICES.slice(0, -1).join(', ')} or ${PARTNER_SERVICES.at(-1)}`],
  ['status', 'success or failed'],
  ['opid', 'operator reference / acknowledgement number / PAN / PSA id'],
  ['msg', 'message'],
  ['sign', 'HMAC-SHA256 of orderid|status|opid with your Secret'],
] as const;

/**
 * The names have to be keys of RECEIVERS, since the chosen one is used to look up the code.
 */
const LANGUAGES = (['PHP', 'Node.js'] as const).map((name) => ({ value: name, label: name }));

export function CallbackGuide() {
  const [language, setLanguage] = useState<keyof typeof RECEIVERS>('PHP');
  return (
    <Card title="Callbacks">
      <div className="grid grid-cols-1 gap-3">
        <p className="text-soft">
          When a <b className="font-semibold text-ink">Pending</b> order ends we send one GET request to the
          callback URL saved in API Access (NSDL PAN has its own URL, and uses the main one when empty).
        </p>
        <FieldList fields={FIELDS} />
        <WarningBox>
          Always check <code>sign</code>: anyone can open your callback address. Answer HTTP 200. We send it
          once; if your server was down, ask <code>status</code>. Recharge callbacks also have txid, mobile,
          amount, rqid and bal.
        </WarningBox>
        <Tabs label="Language" tabs={LANGUAGES} value={language} onChange={setLanguage}>
          <CodeBlock text={RECEIVERS[language]} />
        </Tabs>
      </div>
    </Card>
  );
}
