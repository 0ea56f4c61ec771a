/*
 * Lets a person pick a contact and returns the name with the mobile numbers found in it. Two
 * sources, chosen by inNativeShell, bring their answers into one shape, and pickContact then
 * filters both alike. A closed picker gives undefined, while a failure becomes an Error whose
 * message can be shown as it is. Callers should ask contactPickerSupported before they offer the
 * picker.
 */
import { mobile_in } from '../../../contract/numbers.ts';
import { inNativeShell, nativePlugin } from '../../frame/native.ts';

// Numbers from the phone's contacts: through the phone app's own plugin, or the browser's picker where it has one.

export type PickedContact = { name: string; numbers: string[] };

type BrowserContact = { name?: string[]; tel?: string[] };
type BrowserPicker = {
  select?: (properties: string[], options: { multiple: boolean }) => Promise<BrowserContact[]>;
};
type ContactPick = { pick(): Promise<{ name?: string; number?: string }> };

const browserPicker = () => (navigator as { contacts?: BrowserPicker }).contacts;

/**
 * Inside the phone app this is true even if the plugin turns out to be missing; the person then
 * learns of it on the first use.
 */
export const contactPickerSupported = () =>
  inNativeShell || (typeof browserPicker()?.select === 'function' && 'ContactsManager' in globalThis);

const NOT_OPENED = 'Could not open your contacts. Please type the number.';

type Chosen = { name: string; numbers: string[] } | undefined;

async function fromPhoneApp(): Promise<Chosen> {
  let plugin: ContactPick;
  // Getting the plugin is tried apart from using it, because the two failures need different
  // advice.
  try {
    plugin = nativePlugin<ContactPick>('ContactPick');
  } catch {
    throw new Error('Please update the app to choose from contacts.');
  }
  try {
    const { name = '', number = '' } = await plugin.pick();
    return { name, numbers: [number] };
  } catch (failure) {
    // Closing the picker arrives as a rejection here. It must not turn into an error text, so it
    // is told apart by its message.
    if (String((failure as Error | undefined)?.message).includes('CANCELLED')) return undefined;
    throw new Error(NOT_OPENED);
  }
}

async function fromBrowser(): Promise<Chosen> {
  try {
    // The person may confirm without a contact: the array is empty then, contact is undefined, and
    // that counts as a closed picker.
    const [contact] = await browserPicker()!.select!(['name', 'tel'], { multiple: false });
    return contact && { name: contact.name?.[0] ?? '', numbers: contact.tel ?? [] };
  } catch {
    throw new Error(NOT_OPENED);
  }
}

/** Nothing when the person closed the picker. Fails with a text for him. */
export async function pickContact(): Promise<PickedContact | undefined> {
  const chosen = await (inNativeShell ? fromPhoneApp() : fromBrowser());
  if (!chosen) return undefined;
  // Numbers are normalised before the Set, so two entries that mobile_in reads alike count once.
  // The filter then drops entries in which it found no number.
  const numbers = [...new Set(chosen.numbers.map(mobile_in))].filter(Boolean);
  if (numbers.length === 0)
    throw new Error(`${chosen.name || 'This contact'} has no 10 digit mobile number.`);
  return { name: chosen.name, numbers };
}
