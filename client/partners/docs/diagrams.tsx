/*
 * Draws two pictures as inline SVG: the way of a call and the states of an order. Each hands
 * Diagram its label, height and arrows, with boxes and captions as children. Diagram draws the
 * arrows before the children and sets the text size, colour and centring they inherit. Coordinates
 * are fixed numbers in a space 640 wide, so whoever moves a box must move its arrows too.
 */
import { type ReactNode, useId } from 'react';
import { PRODUCT } from '../../frame/product.ts';

/**
 * In each pair the first classes dress the box and the second its title. A key is also the title
 * of a box that gives none.
 */
const LOOKS = {
  plain: ['fill-sunk stroke-edge', 'fill-ink'],
  ours: ['fill-brand-tint stroke-brand', 'fill-brand'],
  Success: ['fill-ok-tint stroke-ok', 'fill-ok'],
  Pending: ['fill-wait-tint stroke-wait', 'fill-wait'],
  Failed: ['fill-bad-tint stroke-bad', 'fill-bad'],
} as const;

type BoxProps = {
  x: number;
  y: number;
  width?: number;
  look: keyof typeof LOOKS;
  title?: string;
  text: string;
};

/**
 * The group's origin is the middle of the box's top edge, so the texts are centred without an x.
 * With x 216 and width 192 it lies at 312, and the rectangle runs from -96 to 96 around it.
 */
const Box = ({ x, y, width = 140, look, title = look, text }: BoxProps) => (
  <g transform={`translate(${x + width / 2} ${y})`}>
    <rect x={-width / 2} width={width} height={54} rx={12} className={LOOKS[look][0]} />
    <text y={23} fontSize={14} fontWeight={600} className={LOOKS[look][1]}>
      {title}
    </text>
    <text y={41} fontSize={11}>
      {text}
    </text>
  </g>
);

/**
 * The path is also the React key, so the arrows of one diagram must differ in it.
 */
type Arrow = [path: string, dashes?: string];

/** Keeps a size at which it can be read: a narrow screen scrolls it. */
function Diagram(props: { label: string; height: number; arrows: Arrow[]; children: ReactNode }) {
  const { label, height, arrows, children } = props;
  // A marker is found by its id across the whole page, so two diagrams must not share one.
  const tip = useId();
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll it
    <div tabIndex={0} className="scroll-strip">
      <svg
        role="img"
        aria-label={label}
        viewBox={`0 0 640 ${height}`}
        textAnchor="middle"
        fontSize={12}
        className="mx-auto w-full min-w-150 max-w-180 fill-soft"
      >
        <marker id={tip} viewBox="0 0 8 8" refX={7} refY={4} markerWidth={6} markerHeight={6} orient="auto">
          <path d="M0 0 8 4 0 8z" className="fill-edge" />
        </marker>
        {arrows.map(([path, dashes]) => (
          <path
            key={path}
            d={path}
            strokeDasharray={dashes}
            strokeWidth={1.5}
            markerEnd={`url(#${tip})`}
            className="fill-none stroke-edge"
          />
        ))}
        {children}
      </svg>
    </div>
  );
}

/**
 * Arrow tips stop 2 units before a box: 214 before 216, 458 before 460. Solid lines lead out,
 * dashed ones bring the answer back, and the dotted curve is the callback.
 */
export const RoadOfACall = () => (
  <Diagram
    label={`Your server sends a request to ${PRODUCT}, ${PRODUCT} asks the operator, the answer comes back and a callback follows`}
    height={170}
    arrows={[
      ['M142 58H214'],
      ['M410 58H458'],
      ['M214 80H142', '5 4'],
      ['M458 80H410', '5 4'],
      ['M312 98C312 144 70 144 70 98', '1.5 4'],
    ]}
  >
    <Box x={1} y={42} look="plain" title="Your server" text="your app / website" />
    <Box
      x={216}
      y={42}
      width={192}
      look="ours"
      title={`${PRODUCT} API`}
      text="checks key + IP, charges wallet"
    />
    <Box x={460} y={42} width={179} look="plain" title="Operator" text="recharge / NSDL / PAN Mitra" />
    <text x={178} y={30}>
      1. POST order
    </text>
    <text x={420} y={30}>
      2. we send it on
    </text>
    <text x={560} y={30}>
      3. operator answers
    </text>
    <text x={320} y={158}>
      4. reply now (Success / Pending / Failed) and a signed callback when Pending ends
    </text>
  </Diagram>
);

export const LifeOfAnOrder = () => (
  <Diagram
    label="Life of an order: sent, then Success, Failed with refund, or Pending that later becomes Success or Failed"
    height={250}
    arrows={[
      ['M142 96 198 42'],
      ['M142 109H198'],
      ['M142 122 198 176'],
      ['M342 94 497 58'],
      ['M342 124 497 160'],
    ]}
  >
    <Box x={1} y={82} look="plain" title="Order sent" text="wallet debited" />
    <Box x={200} y={8} look="Success" text="money stays" />
    <Box x={200} y={82} look="Pending" text="money on hold" />
    <Box x={200} y={156} look="Failed" text="refunded now" />
    <Box x={499} y={28} look="Success" text="callback sent" />
    <Box x={499} y={136} look="Failed" text="refund + callback" />
    <text x={440} y={113}>
      wait: callback or status
    </text>
    <text x={320} y={238}>
      Errors (with a "code") never reach this picture: nothing is charged.
    </text>
  </Diagram>
);
