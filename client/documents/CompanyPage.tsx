/*
 * Shows the company behind the site: its name, contacts, office, bank accounts and website.
 * Company loads the dashboard answer and hands its app part to Operator, which draws only the
 * details that are filled in.
 */
import { LifeBuoy } from 'lucide-react';
import { Link } from 'react-router';
import { callApi } from '../frame/api.ts';
import type { AppInfo } from '../frame/brand.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { BrandPlate } from '../shell/BrandPlate.tsx';
import { ContactButtons, ContactIcon, contactLook } from './ContactButtons.tsx';
import { AppUpdateCard } from './company/AppUpdateCard.tsx';
import { BankAccounts } from './company/BankAccounts.tsx';
import { Office, SupportNumbers, Website } from './company/OfficeCards.tsx';
import { Intro } from './Intro.tsx';

/**
 * Trims each line and drops the missing or blank ones, since flatMap flattens an empty array to
 * nothing: (" 12 ", undefined, "") gives ["12"].
 */
const filled = (...lines: (string | undefined)[]) => lines.flatMap((line) => line?.trim() || []);

/**
 * Any detail may be missing, so each has a fallback or is left out. The double negation before the
 * accounts matters: a bare length of 0 would be printed as "0" by React.
 */
function Operator({ app }: { app: Partial<AppInfo> }) {
  // Because blanks are dropped, a site with only web_mob2 has that number as phones[0], and the
  // call button uses it.
  const phones = filled(app.web_mob1, app.web_mob2);
  return (
    <div className="grid grid-cols-1 items-start gap-4 split:grid-cols-2">
      <div className="col-span-full grid grid-cols-1 gap-3">
        <BrandPlate />
        <Intro title={app.site_name || app.web_name || 'Company'} text={app.web_note ?? ''}>
          <ContactButtons phone={phones[0]} email={app.web_email}>
            <Link to="/user/support" className={contactLook}>
              <ContactIcon icon={LifeBuoy} /> Query
            </Link>
          </ContactButtons>
        </Intro>
      </div>
      <div className="grid grid-cols-1 gap-4">
        <AppUpdateCard />
        <SupportNumbers phones={phones} email={app.web_email} />
        <Office timings={app.timings} address={filled(app.address1, app.address2, app.address3)} />
      </div>
      <div className="grid grid-cols-1 gap-4">
        {!!app.accounts?.length && <BankAccounts accounts={app.accounts} />}
        {app.site_url && <Website url={app.site_url} />}
      </div>
    </div>
  );
}

const loadHome = () => callApi<{ app?: Partial<AppInfo> } | null>('user', 'dashboard', { _quiet: true });

export default function Company() {
  // The home screen's answer, so that the page is there at once.
  const home = useLoad(loadHome, [], 'dashboard');
  // A null answer, or one without app, becomes an empty object, so the page still draws, with
  // "Company" as its title.
  return <Loaded of={home}>{(loaded) => <Operator app={loaded?.app ?? {}} />}</Loaded>;
}
