/*
 * Lists the white label sites as cards and opens a sheet to create one or to change the branding
 * of one. The load gives the sites together with a flag that says whether they are served, and a
 * warning is shown when they are not. One `deeds` object is shared by all cards and by the display
 * under them, and it is given the list's reload. The `open` state holds a site id, 'new' or null,
 * so the two sheets cannot be open together.
 */
import { Globe, Plus } from 'lucide-react';
import { useState } from 'react';
import type { WhiteLabel } from '../../contract/sites.ts';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { EmptyState } from '../kit/EmptyState.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { WarningBox } from '../kit/MessageBox.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { DeedsShown, useDeeds } from '../office/useDeeds.tsx';
import { callAdminEnvelope } from '../shell/callAdmin.ts';
import { BrandingSheet } from './white-label/BrandingSheet.tsx';
import { NewSiteSheet } from './white-label/NewSiteSheet.tsx';
import { SiteCard } from './white-label/SiteCard.tsx';

async function loadSites() {
  const answer = await callAdminEnvelope('wl_list', { _quiet: true });
  // Only an explicit `multi: false` counts as not served; an answer without the field raises no
  // warning. Missing results become an empty list, which leads to the empty state.
  return { sites: (answer.results ?? []) as WhiteLabel[], served: answer.multi !== false };
}

/** The sites that partners run under their own name. */
export default function AdminWhiteLabel() {
  const list = useLoad(loadSites);
  const deeds = useDeeds(list.reload);
  const [open, setOpen] = useState<number | 'new' | null>(null);
  // Looked up again on each render, so an open sheet gets the new data after a reload. Neither
  // 'new' nor null equals a site id, so both leave this undefined.
  const edited = list.data?.sites.find(({ site_id }) => site_id === open);
  const begin = (what: number | 'new') => {
    // Done before either sheet opens, so both ways in go through `begin`; closing a sheet does not
    // do it.
    deeds.forget();
    setOpen(what);
  };

  return (
    <div className="grid grid-cols-1 gap-3">
      <Card title="White labels" className="[&>header]:mb-0">
        <div className="flex flex-wrap items-center gap-x-6 gap-y-3">
          <p className="flex-1 basis-96 text-dense text-soft">
            A white label has its own domain, name, logo, prices and its own users. The owner gets a normal
            login and sells under their brand. Where they own the domain, never sign in there with an account
            of the office: they could read what you type.
          </p>
          <Button icon={Plus} onClick={() => begin('new')}>
            New white label
          </Button>
        </div>
      </Card>
      <Loaded of={list}>
        {({ sites, served }) => (
          <>
            {!served && (
              <WarningBox>
                These sites are not served: their domains show the main site until <code>multi</code> is true
                in site.json and the service has started again.
              </WarningBox>
            )}
            <h2 className="px-1 font-semibold text-soft">{sites.length} white label(s)</h2>
            {sites.length === 0 && <EmptyState title="No white label yet." icon={Globe} />}
            <div className="grid grid-cols-1 gap-3 wide:grid-cols-2">
              {sites.map((site) => (
                <SiteCard key={site.site_id} site={site} deeds={deeds} onEdit={() => begin(site.site_id)} />
              ))}
            </div>
          </>
        )}
      </Loaded>
      <DeedsShown of={deeds} />
      {edited && <BrandingSheet site={edited} onSaved={list.reload} onClose={() => setOpen(null)} />}
      {open === 'new' && (
        <NewSiteSheet
          onClose={() => {
            setOpen(null);
            // The sheet for a new site reports nothing but its closing, so the list is reloaded
            // even if nothing was created. The branding sheet has `onSaved` for this and closes
            // without a reload.
            list.reload();
          }}
        />
      )}
    </div>
  );
}
