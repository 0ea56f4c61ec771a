/*
 * Takes a member through his profile page: photo, shop name, password, PIN, and the request to
 * delete his account. The long journey works in order, since the PIN step needs the password set
 * just before it. It also plants tokens in the browser's storage at the start and checks which of
 * them outlive the changes. The shared retailer ends with a new password and PIN while his entry
 * in accounts keeps the old ones, so the deletion test uses accounts of its own.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import sharp from 'sharp';
import { newcomer } from '../test/newcomer.ts';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';

const world = await start_world();
const { retailer, mainadmin } = world.accounts;
const browser = await openBrowser();

test('a member changes his photo, shop name, password and PIN', async () => {
  const { page, troubles } = await openTab(browser, world.url, retailer.app_token);
  const kept = (key: string) => page.evaluate((name) => localStorage.getItem(name), key);
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  // Matches the beginning of the name alone, because a section's button may go on with further
  // text; the buttons found through the helper above need the exact name.
  const open = (section: string) => page.getByRole('button', { name: new RegExp(`^${section}`) }).click();
  await page.goto('/#/user/profile');
  const { username } = retailer;
  const pay_token = `kavro_paytoken_${username}`;
  // One device token belongs to this member and one to somebody else on the same device, so that
  // the later check can tell clearing his own from clearing all.
  const kept_at_first = [
    ['kavro_device_tokens', JSON.stringify({ [username]: 'd'.repeat(40), SOMEBODY: 'e'.repeat(40) })],
    [pay_token, 'p'.repeat(40)],
  ] as const;
  await page.evaluate(
    (all) => all.forEach(([key, value]) => void localStorage.setItem(key, value)),
    kept_at_first,
  );

  // Wider than the stored photo should be: 800 pixels go in, and the picture shown must come out
  // 512 wide.
  const face = sharp({ create: { width: 800, height: 600, channels: 3, background: '#be185d' } });
  await page
    .getByLabel('Change photo')
    .setInputFiles({ name: 'me.png', mimeType: 'image/png', buffer: await face.png().toBuffer() });
  await page.getByText('Photo updated.').waitFor();
  const photo = page.locator('main img').first();
  // naturalWidth is zero until the picture has loaded, so decode() is awaited first.
  assert.equal(
    await photo.evaluate((img: HTMLImageElement) => img.decode().then(() => img.naturalWidth)),
    512,
  );

  await open('Shop name');
  await page.getByLabel('Shop name', { exact: true }).fill('Jadhav & Sons');
  await button('Save shop name').click();
  await page.getByText('Shop name updated.').waitFor();
  await page.getByRole('paragraph').filter({ hasText: 'Jadhav & Sons' }).waitFor();
  // The session has it too, from which receipts and the shop's QR take it.
  await page.goto('/#/user/upi-qr');
  await page.locator('input[value="Jadhav & Sons"]').waitFor();
  await page.goBack();

  await open('Password');
  await page.getByLabel('Current password').fill(retailer.password);
  await page.getByLabel('New password', { exact: true }).fill('a new secret');
  // The two entries differ on purpose. After the refusal just this field is corrected, so the
  // other two must have kept what was typed.
  await page.getByLabel('New password again').fill('another secret');
  await button('Update password').click();
  await page.getByText('The two new passwords are not the same.').waitFor();
  await page.getByLabel('New password again').fill('a new secret');
  await button('Update password').click();
  await page.getByText('Password changed.').waitFor();
  // The member's own device token is gone after the password change, and the other person's is
  // untouched.
  assert.deepEqual(JSON.parse((await kept('kavro_device_tokens'))!), { SOMEBODY: 'e'.repeat(40) });

  await open('Transaction PIN');
  await page.getByLabel('Account password').fill('a new secret');
  const pin = page.getByLabel('New 4 digit PIN');
  // The letter is dropped, leaving three digits, so the button stays disabled until the 9
  // completes 4719.
  await pin.pressSequentially('4x71');
  assert.equal(await pin.inputValue(), '471');
  assert.ok(await button('Update PIN').isDisabled());
  await pin.pressSequentially('9');
  // Screen readers speak what stands there, and apps for remote help read it.
  const devtools = await page.context().newCDPSession(page);
  const spoken = JSON.stringify(await devtools.send('Accessibility.getFullAXTree'));
  assert.ok(spoken.includes('••••'));
  // Neither the password nor the PIN may appear anywhere in the tree, though both fields are
  // filled at this moment.
  assert.doesNotMatch(spoken, /a new secret|4719/);
  await button('Update PIN').click();
  await page.getByText('Fingerprint payment must be switched on again.').waitFor();
  assert.equal(await kept(pay_token), null);
  // Asks the server directly, which proves that 4719 is the PIN in force and not merely that the
  // page reported a change.
  const pays = await world.call('user', 'pay_token_enable', { t_pin: '4719' }, retailer);
  assert.equal(pays.status, true, pays.message);
  assert.deepEqual(troubles, []);
});

test('a member can ask to be forgotten, the main administrator cannot', async () => {
  const { page } = await openTab(browser, world.url, mainadmin.app_token);
  await page.goto('/#/user/profile');
  // The logout button shows that the profile has been drawn; a count taken earlier would be zero
  // for any member.
  await page.getByRole('button', { name: 'Logout @ADMIN' }).waitFor();
  assert.equal(await page.getByText('Delete my account').count(), 0);

  const { app_token, password } = await newcomer({ status: 'approved' });
  const { page: own } = await openTab(browser, world.url, app_token);
  await own.goto('/#/user/profile');
  await own.getByLabel('Reason').fill('I close the shop');
  await own.getByLabel('Your password').fill(password);
  await own.getByRole('checkbox').check();
  await own.getByRole('button', { name: 'Request deletion' }).click();
  // A locator is looked up anew at each use, so the same one serves before and after the reload.
  const told = own.getByText('Your account deletion request has been received.');
  await told.waitFor();
  // He need not wonder later whether he has asked.
  await own.reload();
  await told.waitFor();
});
