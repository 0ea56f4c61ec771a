/*
 * Supplies the lists of accepted proofs that a form is checked against. They are served from a
 * data file for a day, and then PAAM is asked again. If it gives no whole answer, the old lists go
 * on being used, and only with none at all does the caller get an error.
 */
import { stat } from 'node:fs/promises';
import type { Proofs } from '../../../../contract/pan-offline.ts';
import { data_file } from '../../../frame/config.ts';
import { read_settings, write_whole } from '../../../frame/data-files.ts';
import { ApiException } from '../../../frame/errors.ts';
import { write_json } from '../../../frame/json.ts';
import { log } from '../../../frame/log.ts';
import { data_of, paam_call } from './call.ts';

const FILE = 'paam_proofs.json';
const DAY = 86_400_000;

/**
 * Null is dropped along with objects and arrays, for its type is "object" too.
 */
const list = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((name) => typeof name !== 'object').map(String) : [];

export const proofs_in = ({ identity, address, dob }: Record<string, unknown>): Proofs => ({
  identity: list(identity),
  address: list(address),
  dob: list(dob),
});

/** Asks PAAM which proofs it accepts, and keeps a whole answer. */
export async function ask_for_proofs() {
  const result = await paam_call('GET', '/proofs', null, 30);
  const proofs = proofs_in(data_of(result));
  // One empty list spoils the whole answer, so the file on disk is left alone.
  if (Object.values(proofs).some((names) => names.length === 0)) return { result };
  await write_whole(data_file(FILE), write_json(proofs), 0o640).catch((error) => log('paam', error));
  return { result, proofs };
}

/** The lists of the last day; older ones rather than none. */
export async function paam_proofs(): Promise<Proofs> {
  const kept = proofs_in(read_settings(FILE));
  const known = kept.identity.length > 0;
  // `known` is tested first because `stat` throws when there is no file.
  if (known && Date.now() - (await stat(data_file(FILE))).mtimeMs < DAY) return kept;
  const { proofs } = await ask_for_proofs();
  if (proofs || known) return proofs ?? kept;
  throw new ApiException(
    'Could not load the document list right now. Please try again.',
    'PROVIDER_DOWN',
    503,
  );
}
