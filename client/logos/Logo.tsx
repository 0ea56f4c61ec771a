import { type ReactNode, useState } from 'react';
import {
  gatewayBadgeOf,
  gatewayKey,
  type LogoRow,
  ledgerLogoName,
  operatorLogoName,
  operatorLogoUrl,
} from './names.ts';

const SHAPE = 'inline-block size-9 shrink-0 rounded-[10px] object-contain';

type PictureProps = { src: string; fallback?: ReactNode; className?: string };

/** A small picture that gives way to `fallback` for good once it failed to load. */
export function ImageWithFallback({ src, fallback = null, className = SHAPE }: PictureProps) {
  const [failed, setFailed] = useState(false);
  if (failed) return fallback;
  return (
    <img
      className={`rec-logo ${className}`}
      src={src}
      alt=""
      loading="lazy"
      onError={() => setFailed(true)}
    />
  );
}

const picture = (name: string | undefined) => name && <ImageWithFallback src={operatorLogoUrl(name)} />;

/** The operator's picture for a row; `billerFallback` shows the one for bills where no operator is known. */
export const operatorLogo = (row: LogoRow, billerFallback = false): ReactNode =>
  picture(operatorLogoName(row.operator, row.operator_type) ?? (billerFallback ? 'biller' : undefined));

/** The mark of the gateway that a text names, or nothing. */
export function gatewayBadge(words: unknown): ReactNode {
  const badge = gatewayBadgeOf(words);
  if (!badge) return undefined;
  const mark = (
    <span
      className={`${SHAPE} place-content-center text-center text-xs font-bold leading-9 text-white`}
      style={{ background: badge.color }}
    >
      {badge.label}
    </span>
  );
  const key = gatewayKey(words);
  return key ? <ImageWithFallback src={`/gateways/${key}.png`} fallback={mark} /> : mark;
}

/** The logo of one movement in the wallet's ledger. */
export const ledgerRowLogo = (row: LogoRow): ReactNode =>
  String(row.mode ?? '').toUpperCase() === 'ONLINE'
    ? (gatewayBadge(row.bank) ?? gatewayBadge(row.remark))
    : picture(ledgerLogoName(row));
