/*
 * Lets the office manage gift card brands: reading them and their pictures from Hubble, choosing
 * who may use them and storing the production keys. Two separate loads feed the page, one for the
 * brands and one for the recharge card, which therefore doesn't wait for the brand list. Server
 * actions go through one shared deeds object, whose busy flag blocks the action buttons here while
 * one runs. The access sheet and the outcome of deeds sit outside the loaded part.
 */
import { Image, KeyRound, RefreshCw, Users } from 'lucide-react';
import { useState } from 'react';
import type { BrandsState, HubbleRechargeState } from '../../contract/gift-desk.ts';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { counted, dateText } from '../kit/format.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { Spinner } from '../kit/Spinner.tsx';
import { Tiles } from '../office/Tiles.tsx';
import { DeedsShown, useDeeds } from '../office/useDeeds.tsx';
import { told } from '../shell/callAdmin.ts';
import { BrandList } from './desk/brands/BrandList.tsx';
import { needsDiscount } from './desk/brands/brandFilter.ts';
import { type Access, GiftAccessSheet } from './desk/brands/GiftAccessSheet.tsx';
import { HubbleRechargeCard } from './desk/brands/HubbleRechargeCard.tsx';
import { useDesk } from './desk/calls.ts';
import { KeysForm } from './desk/KeysForm.tsx';

export default function AdminGiftBrands() {
  const page = useDesk<BrandsState>('hubble_brands');
  const recharge = useDesk<HubbleRechargeState>('hubrech_state');
  // Refreshes both loads together and rejects if either reload rejects. Actions and saved keys use
  // this one, while edits in the brand list or the access sheet reload the brands alone.
  const reload = () => Promise.all([page.reload(), recharge.reload()]);
  const deeds = useDeeds(reload);
  const [keysOpen, setKeysOpen] = useState(false);
  // Doubles as the open flag of the access sheet: undefined means closed. The 'Who can use gift
  // cards' button sets the scope '*', and BrandList sets its own through the same setter.
  const [access, setAccess] = useState<Access>();
  // Gives the props shared by the buttons that start a server action. The call is wrapped in a
  // function so that deeds.act decides when it starts; calling told directly would send the
  // request outside the shared busy state.
  const does = (action: string, possible: boolean) => ({
    disabled: deeds.busy || !possible,
    onClick: () => deeds.act(() => told(action)),
  });

  return (
    <div className="grid grid-cols-1 gap-3">
      <HubbleRechargeCard of={recharge} deeds={deeds} />
      <Loaded of={page}>
        {({ rows, counts, last_sync, users_all, live_client_id, has_live_secret }) => {
          // Needing is counted from the rows, whereas the picture total adds two server counts: 12
          // in nologo and 3 in small_left show as 'Pictures (15)'. At 0 the picture button is
          // disabled, and the 'Need discount' tile gets false as its last value.
          const [needing, pictures] = [rows.filter(needsDiscount).length, counts.nologo + counts.small_left];
          return (
            <>
              <Tiles
                tiles={[
                  ['Brands', counts.total],
                  ['Sold by Hubble', counts.active],
                  ['On for users', counts.enabled],
                  ['Need discount', needing, '', needing > 0],
                ]}
              />
              <div className="flex flex-wrap items-center gap-2">
                <Button icon={RefreshCw} {...does('hubble_sync', has_live_secret)}>
                  Read brands
                </Button>
                <Button kind="plain" icon={Image} {...does('hubble_logos', pictures > 0)}>
                  Pictures ({pictures})
                </Button>
                <Button
                  kind="plain"
                  icon={Users}
                  onClick={() => setAccess({ scope: '*', title: 'Who can use gift cards' })}
                >
                  {users_all > 0 ? `Only ${counted(users_all, 'user')}` : 'All users'}
                </Button>
                <Button
                  kind="plain"
                  icon={KeyRound}
                  aria-expanded={keysOpen}
                  onClick={() => setKeysOpen(!keysOpen)}
                >
                  {has_live_secret ? 'Keys saved' : 'Add keys'}
                </Button>
                {deeds.busy && <Spinner />}
                <p className="ml-auto text-dense text-soft">
                  {last_sync ? `Last read ${dateText(last_sync)}` : 'Not read yet'}
                </p>
              </div>
              {keysOpen && (
                <Card
                  title="Production keys"
                  note="Hubble portal: Configuration > Production. Add this server's IP in Whitelisted IPs first (up to 1 hour)."
                >
                  <KeysForm
                    env="live"
                    savedId={live_client_id}
                    hasSecret={has_live_secret}
                    onSaved={reload}
                  />
                </Card>
              )}
              <BrandList brands={rows} deeds={deeds} onAccess={setAccess} onSaved={page.reload} />
            </>
          );
        }}
      </Loaded>
      <DeedsShown of={deeds} />
      {access && <GiftAccessSheet {...access} onChanged={page.reload} onClose={() => setAccess(undefined)} />}
    </div>
  );
}
