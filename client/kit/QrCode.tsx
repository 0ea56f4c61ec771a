import { cx } from './cx.ts';
import { type QrLook, qrCanvas } from './qr.ts';
import { Spinner } from './Spinner.tsx';
import { useLoad } from './useLoad.ts';

interface Props extends QrLook {
  text: string;
  /** What a screen reader says. */
  label: string;
  className?: string;
}

/** On white in both themes, since scanners want it so. It keeps its place while it is drawn. */
export function QrCode({ text, label, className, width, margin, dark }: Props) {
  const { data, error } = useLoad(async () => {
    // Twice as fine as it is shown: phones have more pixels than they say.
    const canvas = await qrCanvas(text, { width: 2 * width, margin, dark });
    return { text, picture: canvas.toDataURL() };
  }, [text, width, margin, dark]);
  return (
    <div
      data-theme="light"
      style={{ width }}
      className={cx('grid aspect-square max-w-full place-items-center bg-white', className)}
    >
      {/* The code of an earlier text would take a payment of another amount. */}
      {data?.text === text ? (
        <img src={data.picture} alt={label} className="size-full" />
      ) : error ? (
        <p role="alert" className="p-4 text-center text-bad text-dense">
          {error}
        </p>
      ) : (
        <Spinner dark />
      )}
    </div>
  );
}
