import { IdCard, ReceiptText, Smartphone, Tv, Wallet } from 'lucide-react';
import { useState } from 'react';

const SERVICES = [Smartphone, Tv, ReceiptText, IdCard, Wallet];

/** The brand's icon, with the services around it. */
export function AuthLogo() {
  const [failed, setFailed] = useState(false);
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
