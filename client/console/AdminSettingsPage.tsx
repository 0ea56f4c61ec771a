/*
 * Gathers the platform's settings on one page. Only the website and flags cards work on edits held
 * here, and these go out together through the bar at the end with a PIN. The cards for mail,
 * scheduler, keys and codes are handed nothing by this page and take no part in that save.
 */
import type { SiteSettings } from '../../contract/sites.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { toast } from '../kit/toast.ts';
import { useLoad } from '../kit/useLoad.ts';
import { SmsChainCard } from '../messaging/chain/SmsChainCard.tsx';
import { TestOtpCard } from '../messaging/chain/TestOtpCard.tsx';
import { usePinSave } from '../office/usePinSave.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { ChangesBar } from './settings/ChangesBar.tsx';
import { CronUrlCard } from './settings/CronUrlCard.tsx';
import { FlagsCard } from './settings/FlagsCard.tsx';
import { ProviderKeysCard } from './settings/ProviderKeysCard.tsx';
import { SmtpTestCard } from './settings/SmtpTestCard.tsx';
import { useEdits } from './settings/useEdits.ts';
import { WebsiteCard } from './settings/WebsiteCard.tsx';

/** The site's details, the gateways' switches, and the ways out: mail, scheduler, keys and codes. */
export default function AdminSettings() {
  const settings = useLoad(() => callAdmin<SiteSettings>('settings_get', { _quiet: true }));
  // Two sets of edits, so that each goes out under its own name and the bar can add up their
  // counts. Until the answer is there, both start from an empty object.
  const [site, flags] = [useEdits(settings.data?.site ?? {}), useEdits(settings.data?.flags ?? {})];
  const saving = usePinSave();
  const save = () =>
    saving.save('settings_save', { site: site.changes, flags: flags.changes }, async () => {
      // Fresh values first, then both sets are cleared, so that the fields do not fall back on the
      // old settings in between. A set left uncleared would still count as unsaved in the bar.
      await settings.reload();
      site.clear();
      flags.clear();
      toast('Settings saved.');
    });

  return (
    <div className="grid grid-cols-1 gap-3 [&_section_:is(input,select)]:scroll-mb-48">
      <Loaded of={settings}>
        {({ keyless }) => (
          <>
            <WebsiteCard edits={site} />
            <FlagsCard edits={flags} keyless={keyless} />
            <SmtpTestCard />
            <CronUrlCard />
            <ProviderKeysCard />
            <SmsChainCard />
            <TestOtpCard />
            <ChangesBar
              of={saving}
              count={site.count + flags.count}
              pinLabel="Your transaction PIN (required to save)"
              action="Save settings"
              onSave={save}
            />
          </>
        )}
      </Loaded>
    </div>
  );
}
