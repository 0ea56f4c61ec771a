/*
 * Compares what the client asks with what the service answers, by reading sources instead of
 * running pages. The first test scans the real client files and looks each call up in the
 * service's own action lists; the second gives the scanner small made-up files, one for each way
 * of writing a call, so that the first can be relied on to see them.
 */
import assert from 'node:assert/strict';
import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import test from 'node:test';
import { modules } from '../service/endpoints.ts';
import type { Endpoint } from '../service/frame/endpoint.ts';
import { client_calls } from './client-calls.ts';

const ROOT = join(import.meta.dirname, '..');

test('the service has every action that the client asks for', () => {
  const files = globSync('client/**/*.{ts,tsx}', { cwd: ROOT }).filter((file) => !file.includes('.test.'));
  // Paths stay relative to the root with forward slashes, because client_calls knows the basic
  // callers by the path client/frame/api.ts.
  const calls = client_calls(new Map(files.map((file) => [file, readFileSync(join(ROOT, file), 'utf8')])));
  // It has one action, and no table.
  const there = new Set(['offers planapi']);
  // A handler without a list of actions adds nothing here, so a client call to it would be
  // reported.
  for (const [module, handler] of Object.entries(modules))
    for (const action of (handler as Partial<Endpoint>).actions ?? []) there.add(`${module} ${action}`);
  // A scanner that saw nothing would leave an empty list below and pass.
  assert.ok(calls.length > there.size / 2, `Only ${calls.length} calls were seen.`);
  assert.deepEqual(
    calls.filter(([asked]) => !there.has(asked)),
    [],
  );
});

test('no way of writing a call passes unseen', () => {
  const lines = {
    "callApi<Record<'a' | 'b', string[]>>(\n'pan', 'one')": ['pan one'],
    "callApi('pan', old ? 'one' : 'two', {})": ['pan one', 'pan two'],
    "callAdmin('three')": ['admin three'],
    "const ask = async (action: string, page = 1) => run(() => callApi('uti', action)); ask('four')": [
      'uti four',
    ],
    "const { save } = usePinSave(); save('five', {})": ['admin five'],
    "const saving = usePinSave(); saving.save('six', {})": ['admin six'],
    "const tab = { call: ['wallet', 'seven'] }": ['wallet seven'],
    "<BillCard pays={['bbps', 'eight']} />": ['bbps eight'],
    '<DayHistory module="pan" action="nine" />': ['pan nine'],
  };
  const api = "import { callApi } from '../frame/api.ts';";
  // The page only names usePinSave and never imports it: what a hook returns is found by the
  // property name alone, here ".save".
  const shared = {
    'client/shell/callAdmin.ts': `${api} export const callAdmin = <T>(action: string) => callApi<T>('admin', action);`,
    'client/office/usePinSave.ts': `import { callAdmin } from '../shell/callAdmin.ts';
      export function usePinSave() { return { save: (name: string) => run(async () => callAdmin(name)) }; }`,
  };
  for (const [line, asked] of Object.entries(lines)) {
    // The page lies one folder below client/, so ../frame/api.ts resolves to the path that
    // client_calls starts from.
    const page = `${api} import { callAdmin } from '../shell/callAdmin.ts'; ${line};`;
    const calls = client_calls(new Map(Object.entries({ ...shared, 'client/pan/Page.tsx': page })));
    assert.deepEqual(
      calls.map(([call]) => call),
      asked,
      line,
    );
  }
});
