/*
 * Offers the member's own papers and the published files under two tabs. Both are loaded by the
 * page, and the chosen tab only decides which result is drawn.
 */
import { useState } from 'react';
import { callApi } from '../frame/api.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { Intro } from './Intro.tsx';
import { MyDocuments } from './papers/MyDocuments.tsx';
import { type PublishedFile, PublishedFiles } from './papers/PublishedFiles.tsx';
import { useDocData } from './papers/useDocData.ts';

export default function Downloads() {
  // Both loads stand here and not inside the tabs, so changing tabs does not start them again, and
  // the number of files can appear while the other tab is open.
  const member = useDocData();
  const files = useLoad(() => callApi<PublishedFile[] | null>('support', 'downloads', { _quiet: true }));
  const [tab, setTab] = useState<'papers' | 'files'>('papers');
  // Undefined before the files arrive. That and 0 both leave the tab label bare, while three files
  // give "Forms & files (3)".
  const count = files.data?.length;
  return (
    <div className="grid max-w-4xl grid-cols-1 gap-4">
      <Intro
        title="Documents & downloads"
        text="Your partner certificate, ID card and the forms you may need. All in one place."
      />
      <Tabs
        label="Downloads"
        value={tab}
        onChange={setTab}
        tabs={[
          { value: 'papers', label: 'My documents' },
          { value: 'files', label: `Forms & files${count ? ` (${count})` : ''}` },
        ]}
      >
        <div className="grid grid-cols-1 gap-4">
          {tab === 'papers' ? (
            <Loaded of={member}>{(loaded) => <MyDocuments member={loaded} />}</Loaded>
          ) : (
            <Loaded of={files}>{(loaded) => <PublishedFiles files={loaded ?? []} />}</Loaded>
          )}
        </div>
      </Tabs>
    </div>
  );
}
