/*
 * Asks the device, through WebAuthn, to verify its user, and turns the outcome into true or false.
 * As long as no id is kept, a check makes a new credential and stores its id; after that, checks
 * ask for that same credential.
 */
import { PRODUCT } from '../frame/product.ts';
import { localStore } from '../frame/storage.ts';
import { fromBase64, toBase64 } from '../kit/base64.ts';

const KEY = 'kavro_webauthn';
const TIMEOUT = 60_000;

const random = (bytes: number) => crypto.getRandomValues(new Uint8Array(bytes));

const use = (id: string) =>
  navigator.credentials.get({
    publicKey: {
      challenge: random(32),
      userVerification: 'required',
      timeout: TIMEOUT,
      allowCredentials: [{ type: 'public-key', id: fromBase64(id), transports: ['internal'] }],
    },
  });

async function create() {
  const made = (await navigator.credentials.create({
    publicKey: {
      challenge: random(32),
      rp: { name: PRODUCT },
      timeout: TIMEOUT,
      user: { id: random(16), name: 'kavro', displayName: PRODUCT },
      pubKeyCredParams: [
        { type: 'public-key', alg: -7 },
        { type: 'public-key', alg: -257 },
      ],
      authenticatorSelection: {
        authenticatorAttachment: 'platform',
        userVerification: 'required',
        residentKey: 'discouraged',
      },
    },
  })) as PublicKeyCredential | null;
  // Kept as base64 because `use` decodes it for `allowCredentials`. Without a credential nothing
  // is stored, so the next check makes one again.
  if (made) localStore.set(KEY, toBase64(new Uint8Array(made.rawId)));
  return made;
}

/** In a browser the device recognises its owner when it uses, or at first makes, a key that it guards. */
export async function verifyWithPlatformKey(): Promise<boolean> {
  try {
    const id = localStore.get(KEY);
    return (await (id ? use(id) : create())) !== null;
  } catch {
    // A prompt that is cancelled or times out rejects and ends here.
    return false;
  }
}
