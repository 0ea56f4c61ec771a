/*
 * Shows the current banners under a form for a new one. The object from useList owns the rows:
 * NewBanner receives its reload to call after an addition, and a deletion goes through its ask,
 * which is given both the question and the call to run. Where a title or link is empty, fixed
 * words stand in for it.
 */
import { Button } from '../kit/Button.tsx';
import { OfficeList } from '../office/OfficeList.tsx';
import { useList } from '../office/useList.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { ListTitle } from './ListTitle.tsx';
import { BannerPicture, NewBanner } from './NewBanner.tsx';

type Banner = { id: string; title: string; link: string; image: string };

/** The pictures that slide by on every member's first screen. */
export default function AdminBanners() {
  const list = useList({
    async load() {
      const banners = await callAdmin('banners', { _quiet: true });
      // An answer that is not an array counts as no banners, because draw calls map on the rows.
      return (Array.isArray(banners) ? banners : []) as Banner[];
    },
  });
  const remove = ({ id, title }: Banner) =>
    list.ask({
      title: 'Delete banner',
      question: 'Delete this banner?',
      effect: title,
      action: 'Delete',
      danger: true,
      pin: false,
      // Resolves to the text that reports success. If callAdmin rejects, that text is skipped and
      // the failure passes on to the list.
      run: () => callAdmin('banner_delete', { id, _quiet: true }).then(() => 'Banner deleted.'),
    });
  return (
    <div className="grid max-w-4xl grid-cols-1 gap-4">
      <NewBanner onAdded={list.reload} />
      <OfficeList
        label="Current banners"
        of={list}
        count={<ListTitle>Current banners ({list.rows?.length})</ListTitle>}
        empty="No banner uploaded - the app shows its default banners."
        draw={(banners) => (
          <ul className="grid grid-cols-1 gap-3 wide:grid-cols-2">
            {banners.map((banner) => (
              <li key={banner.id} className="rounded-card bg-card p-3 shadow-card">
                <BannerPicture src={banner.image} alt={banner.title || 'Banner'} />
                <div className="mt-2 flex items-center gap-3">
                  <p className="wrap-anywhere min-w-0 flex-1">
                    <b className="block font-semibold">{banner.title || '(no title)'}</b>
                    <span className="text-dense text-soft">{banner.link || 'no link'}</span>
                  </p>
                  <Button size="small" kind="danger" onClick={() => remove(banner)}>
                    Delete
                  </Button>
                </div>
              </li>
            ))}
          </ul>
        )}
      />
    </div>
  );
}
