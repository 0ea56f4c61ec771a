import { useState } from 'react';
import { cx } from '../kit/cx.ts';

const titleHue = (title: string) =>
  [...title].reduce((hue, letter) => (hue * 31 + letter.charCodeAt(0)) % 360, 0);

interface Props {
  title: string;
  /** The card's picture. */
  logo?: string;
  /** The brand's sign: a badge on the picture, or in its place. */
  mark?: string;
  /** Its size and corners. */
  className: string;
}

/** A brand at a glance. Under its pictures lies its first letter, for those that are missing or fail. */
export function BrandArt({ title, logo = '', mark = '', className }: Props) {
  const [failed, setFailed] = useState<readonly string[]>(['']);
  const picture = (src: string, look: string) =>
    !failed.includes(src) && (
      <img
        src={src}
        alt=""
        loading="lazy"
        decoding="async"
        onError={() => setFailed((before) => [...before, src])}
        className={`absolute ${look}`}
      />
    );
  return (
    <span
      aria-hidden
      className={cx(
        'relative grid shrink-0 place-items-center overflow-hidden font-semibold text-white text-xl',
        className,
      )}
      style={{ background: `hsl(${titleHue(title)} 55% 34%)` }}
    >
      {title.charAt(0)}
      {picture(logo, 'inset-0 size-full object-cover')}
      {picture(
        mark,
        failed.includes(logo)
          ? 'inset-0 size-full bg-white object-contain'
          : 'bottom-1.5 left-1.5 size-7 rounded-small bg-white object-contain p-0.5',
      )}
    </span>
  );
}
