/** Under a row of slides: which one is in view, and the way to the others. */
export const SlideDots = ({
  count,
  at,
  onPick,
}: {
  count: number;
  at: number;
  onPick: (slide: number) => void;
}) =>
  count > 1 && (
    <div className="flex justify-center">
      {Array.from({ length: count }, (_, number) => (
        <button
          key={number}
          type="button"
          aria-label={`Slide ${number + 1}`}
          aria-current={number === at || undefined}
          onClick={() => onPick(number)}
          className="reach group px-1 pt-3 pb-1"
        >
          <span className="block h-1.5 w-1.5 rounded-full bg-edge transition-all group-aria-current:w-4 group-aria-current:bg-brand" />
        </button>
      ))}
    </div>
  );
