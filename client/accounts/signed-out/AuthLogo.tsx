/*
 * Heads the sign-in card with a mark. When useBrand gives `wl` and at least a name or a logo, that
 * brand is shown; otherwise it is our own icon with the services circling it. That icon has a
 * fallback too: letters, should its image fail to load.
 */
import { IdCard, ReceiptText, Smartphone, Tv, Wallet } from 'lucide-react';
import { useState } from 'react';
import { useBrand } from '../../frame/brand.ts';
import { BrandPlate } from '../../shell/BrandPlate.tsx';

/**
 * Five icons at 72 degrees each close the circle of 360. Another number of icons needs another
 * angle in the transform below.
 */
const SERVICES = [Smartphone, Tv, ReceiptText, IdCard, Wallet];

/** Whose door this is. On a phone nothing else tells a partner's member that he is right here. */
export function AuthLogo() {
  const { wl, name, title, logo } = useBrand();
  // `wl` alone is not enough: without a name and a logo there would be nothing to recognise.
  if (!wl || !(name || logo)) return <OwnIcon />;
  return (
    <div className="wrap-anywhere grid min-h-28 place-content-center justify-items-center gap-0.5 text-center">
      {logo && <BrandPlate height={44} />}
      <p className={logo ? 'font-semibold' : 'font-semibold text-2xl text-brand'}>{name}</p>
      {title && <p className="text-sm text-soft">{title}</p>}
    </div>
  );
}

/** Our icon, with the services around it. */
function OwnIcon() {
  // Stays true until the component mounts anew, so a missing image is not asked for again.
  const [failed, setFailed] = useState(false);
  // Each icon is turned, pushed out 48px and turned back: the second by 72 and -72 degrees. The
  // ring then spins in 26 s while every icon spins the other way in the same time, which keeps
  // them upright. Change both durations together.
  return (
    <div
      aria-hidden
      className="relative mx-auto grid size-28 place-items-center [@media(max-height:639px)]:[zoom:0.7]"
    >
      <span className="absolute inset-3 rounded-full bg-brand opacity-20 blur-xl" />
      <span className="absolute inset-7 animate-[au-pulse_2.6s_ease-out_infinite] rounded-full border-2 border-brand" />
      <span className="absolute inset-2 rounded-full border border-line border-dashed" />
      <span className="absolute inset-2 animate-[spin_26s_linear_infinite]">
        {SERVICES.map((Icon, at) => (
          <span
            key={at}
            className="absolute inset-0 m-auto size-6"
            style={{ transform: `rotate(${at * 72}deg) translateY(-48px) rotate(${at * -72}deg)` }}
          >
            <span className="grid size-6 animate-[spin_26s_linear_infinite_reverse] place-items-center rounded-full bg-card text-brand shadow-card">
              <Icon className="size-3.5" />
            </span>
          </span>
        ))}
      </span>
      {failed ? (
        <b className="relative grid size-14 place-items-center rounded-full bg-brand text-2xl text-on-brand">
          Ka
        </b>
      ) : (
        <img
          src="/brand/kavro-icon.png"
          alt=""
          onError={() => setFailed(true)}
          className="relative size-14 rounded-full shadow-card"
        />
      )}
    </div>
  );
}
