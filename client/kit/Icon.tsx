import type { LucideIcon } from 'lucide-react';
import { type CSSProperties, useState } from 'react';

interface TileProps {
  icon: LucideIcon;
  /** The service's own colour; the brand's when it has none. */
  color?: string;
  /** Side in px. */
  size?: number;
}

/** A service's icon on a tint of its own colour, in both themes. */
export function IconTile({ icon: Icon, color, size = 48 }: TileProps) {
  return (
    <span
      aria-hidden
      className="grid shrink-0 place-items-center rounded-[28%] bg-accent-tint text-accent"
      style={{ '--accent': color, width: size, height: size } as CSSProperties}
    >
      <Icon size={size * 0.46} strokeWidth={1.9} />
    </span>
  );
}

interface LogoProps {
  name: string;
  src?: string;
  size?: number;
  color?: string;
}

/** A picture of a firm or person; the first letters of the name where there is none or it fails to load. */
export function Logo({ name, src, size = 44, color }: LogoProps) {
  const [failed, setFailed] = useState('');
  return (
    <span
      aria-hidden
      className="relative grid shrink-0 place-items-center overflow-hidden rounded-full bg-accent-tint font-semibold text-accent"
      style={{ '--accent': color, width: size, height: size, fontSize: size * 0.36 } as CSSProperties}
    >
      {name.slice(0, 2)}
      {src && src !== failed && (
        <img
          src={src}
          alt=""
          loading="lazy"
          onError={() => setFailed(src)}
          className="absolute inset-0 size-full bg-white object-contain"
        />
      )}
    </span>
  );
}
