/*
 * Shows a store's picture, and falls back to a coloured tile with the first letter of its name.
 */
import { useState } from 'react';
import { shopNameHue } from './looks.ts';

/** The store's picture, or its letter where there is none or it does not come. */
export function StoreLogo({ store, size = 52 }: { store: { name: string; image?: string }; size?: number }) {
  // Keeps the address that failed and not just a yes or no, so another picture given to the same
  // logo gets its own try.
  const [failed, setFailed] = useState('');
  const { name, image } = store;
  const side = { width: size, height: size };
  if (image && image !== failed)
    return (
      <img
        src={image}
        alt=""
        loading="lazy"
        decoding="async"
        onError={() => setFailed(image)}
        style={side}
        className="shrink-0 rounded-[26%] bg-white object-contain ring-1 ring-line"
      />
    );
  // The colour hangs on the name alone, so a store looks the same wherever its letter stands. Hues
  // past 360 wrap round: 340 + 35 is drawn as 15.
  const hue = shopNameHue(name);
  const background = `linear-gradient(135deg, hsl(${hue} 70% 52%), hsl(${hue + 35} 70% 40%))`;
  return (
    <span
      aria-hidden
      style={{ ...side, background, fontSize: size * 0.42 }}
      className="grid shrink-0 place-items-center rounded-[26%] font-semibold text-white"
    >
      {[...name][0]?.toUpperCase()}
    </span>
  );
}
