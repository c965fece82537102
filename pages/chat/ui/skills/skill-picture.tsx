/*
 * Draws the pictures of the built-in skills, each found by the skill's display name. All share a
 * canvas of 320 by 180 units and are put together from small figures and plain shapes. Figures
 * that can be moved take a Place, which is turned into an SVG transform; the table, the plant and
 * the arrows have fixed spots. Colours and line widths are left to the style sheet. What comes
 * later in a picture covers what comes before, so the order of the elements matters.
 */
import clsx from "clsx";
import type { ReactNode } from "react";
import styles from "./skill-picture.module.css";

interface SkillPictureProps {
  /** As a skill's card has it. */
  readonly displayName: string;
}

/** Shows what a built-in skill does; nothing for one without a picture. */
export function SkillPicture({ displayName }: SkillPictureProps) {
  // The map stands further down in the module; that works because it is read only at render, when
  // the whole module has run.
  const content = pictures.get(displayName);
  if (!content) return null;
  // Hidden from assistive technology, as the picture has no words and the card gives the title as
  // text.
  return (
    <svg className={styles.picture} viewBox="0 0 320 180" aria-hidden>
      {content}
    </svg>
  );
}

interface Place {
  /** The middle of the foot. */
  readonly x: number;
  /**
   * Counted downwards from the top edge; 152 when absent, which is 28 units above the lower edge.
   */
  readonly y?: number;
  /**
   * A factor, 1 when absent. Standing figures grow upwards from the foot, so another size leaves
   * them on their ground.
   */
  readonly size?: number;
}

/**
 * The scale is applied first and the move after it, so x and y stay in units of the surroundings.
 * A bottle at 160, 158 with size 1.15 has its top, drawn at -106, at 158 - 121.9 = 36.1. With the
 * two turned round, the foot would slide to x = 184.
 */
const at = ({ x, y = 152, size = 1 }: Place) => `translate(${x} ${y}) scale(${size})`;

/**
 * Drawn upwards from a foot at zero, so heights are negative. The faint flag is taken out first,
 * and what remains is the place.
 */
function Bottle({ faint = false, ...place }: Place & { readonly faint?: boolean }) {
  return (
    <g transform={at(place)} className={clsx(faint && styles.faint)}>
      <ellipse className={styles.shadow} rx="32" ry="5" />
      <rect className={styles.dark} x="-9" y="-106" width="18" height="17" rx="4" />
      <path
        className={styles.brand}
        d="M-8-89h16v7c0 7 15 10 15 24v50a8 8 0 0 1-8 8h-30a8 8 0 0 1-8-8v-50c0-14 15-17 15-24Z"
      />
      <rect className={styles.paper} x="-15" y="-48" width="30" height="28" rx="3" />
      <path className={styles.thinLine} d="M-9-38H9M-9-30H2" />
    </g>
  );
}

/**
 * The handle comes before the body: its ends reach down to -52, past the body's upper edge at -54,
 * and are covered there.
 */
function Bag(place: Place) {
  return (
    <g transform={at(place)}>
      <ellipse className={styles.shadow} rx="44" ry="5" />
      <path className={styles.darkLine} d="M-16-52v-10a16 16 0 0 1 32 0v10" />
      <path className={styles.warm} d="M-34-54h68l7 46a8 8 0 0 1-8 8h-66a8 8 0 0 1-8-8Z" />
      <circle className={styles.paper} cy="-30" r="5" />
    </g>
  );
}

interface PersonProps extends Place {
  /** The way of the arm at the right, from the shoulder. */
  readonly arm?: string;
  /**
   * Adds a class and nothing else: the shapes stay the same, and the style sheet makes the
   * difference.
   */
  readonly other?: boolean;
  /**
   * Placed in the person's own units, so sizes multiply. A bottle at 50, -38 with size 0.42, held
   * by a person at 150, 180 with size 1.35, gets the size 0.567 and stands at 217.5, 128.7.
   */
  readonly children?: ReactNode;
}

/** What stands inside is in their hand. */
function Person({ arm = "l14 12 14-16", other = false, children, ...place }: PersonProps) {
  // The arm is added to a start at 20, -50 and has to be written in relative steps. The usual one
  // ends at 48, -54, where a bottle at x = 50 is in the hand. Whoever changes the arm has to move
  // the bottle too: l18-8 4-26 ends at 42, -84, and the bottle there stands at 42, -82. The
  // children come last, so they cover the arm.
  return (
    <g transform={at(place)} className={clsx(styles.person, other && styles.other)}>
      <path className={styles.hair} d="M-17-92a17 17 0 0 1 34 0v16h-34Z" />
      <path className={styles.skin} d="M-6-84H6v18H-6Z" />
      <circle className={styles.skin} cy="-91" r="12.5" />
      <path className={styles.hair} d="M-14-93c2-12 22-17 28 0-10 2-18-1-20-5-1 3-4 5-8 5Z" />
      <path className={styles.shirt} d="M-27 0v-44c0-16 11-24 27-24s27 8 27 24V0Z" />
      <path className={styles.arm} d={`M20-50${arm}`} />
      {children}
    </g>
  );
}

/**
 * Two arrows, to the right and to the left, centred on x = 160 between a figure on either side.
 */
const Swap = () => <path className={styles.accentLine} d="M146 84h28m-8-8 8 8-8 8M174 104h-28m8-8-8 8 8 8" />;

/**
 * Its origin is its middle and not a foot, with points 14 units away, so x and y give the centre.
 */
function Sparkle(place: Place) {
  return (
    <path className={styles.accent} transform={at(place)} d="M0-14Q2-2 14 0 2 2 0 14-2 2-14 0-2-2 0-14Z" />
  );
}

/**
 * Reaches from 148 to the lower edge. It has to come before the things on it, whose feet are at
 * 150 to 158, or it would hide them.
 */
const Table = () => <path className={styles.wood} d="M0 148h320v32H0Z" />;

/**
 * The leaves begin at -30 and the pot at -32; the pot is drawn after them and hides where they
 * meet.
 */
const Plant = () => (
  <g transform="translate(248 150)">
    <path
      className={styles.leaf}
      d="M0-30c-26-4-30-28-24-44C-6-66 2-50 0-30ZM0-30c24-2 32-20 30-36C14-64 0-50 0-30ZM-2-30c-6-22 2-44 10-54C18-66 12-44 2-30Z"
    />
    <path className={styles.warm} d="M-16-32h32l-4 32h-24Z" />
  </g>
);

/**
 * A key has to equal the display name exactly, or the card goes without a picture. The elements
 * are made once, when the module loads, and used again at each render. In the picture for details,
 * the large bottle has its foot at 318, far below the canvas, with size 2.5. The circle that clips
 * it reaches from 24 to 140, so only the heights from -117.6 to -71.2 show: the top and the neck,
 * to which the two lines from the small bottle lead.
 */
const pictures = new Map<string, ReactNode>([
  [
    "image-generator",
    <>
      <rect className={styles.paper} x="76" y="34" width="168" height="112" rx="12" />
      <circle className={styles.warm} cx="206" cy="68" r="12" />
      <path
        className={styles.leaf}
        d="M76 134v-14l44-42 36 34 22-18 66 40a12 12 0 0 1-12 12H88a12 12 0 0 1-12-12Z"
      />
      <Sparkle x={76} y={40} size={1.6} />
      <Sparkle x={250} y={140} />
    </>,
  ],
  [
    "ecommerce-main-images",
    <>
      <circle className={styles.paper} cx="160" cy="92" r="74" />
      <Bottle x={160} size={1.15} />
    </>,
  ],
  [
    "ecommerce-background-replace-images",
    <>
      <path className={styles.checks} d="M0 0h160v180H0Z" />
      <path className={styles.sky} d="M160 0h160v180H160Z" />
      <circle className={styles.warm} cx="268" cy="46" r="16" />
      <path className={styles.leaf} d="M160 130c50-34 104-30 160-4v54H160Z" />
      <Bottle x={160} y={158} size={1.15} />
    </>,
  ],
  [
    "ecommerce-scene-images",
    <>
      <rect className={styles.sky} x="42" y="22" width="84" height="92" rx="4" />
      <path className={styles.frame} d="M42 22h84v92H42ZM84 22v92M42 68h84" />
      <Table />
      <Plant />
      <Bottle x={168} y={156} />
    </>,
  ],
  [
    "ecommerce-marketing-poster-images",
    <>
      <rect className={styles.paper} x="92" y="14" width="136" height="152" rx="8" />
      <path className={styles.sky} d="M100 22h120v92H100Z" />
      <Bottle x={160} y={112} size={0.78} />
      <path className={styles.thickLine} d="M112 130h72" />
      <path className={styles.thinLine} d="M112 146h96" />
      <circle className={styles.accent} cx="214" cy="36" r="21" />
      <path className={styles.paperLine} d="m207 43 14-14M207 30v0M221 43v0" />
    </>,
  ],
  [
    "ecommerce-selling-point-images",
    <>
      <Bottle x={160} size={1.15} />
      <path className={styles.accentLine} d="M176 50h40M184 96h32M136 120h-32" />
      {[
        [220, 38],
        [220, 84],
        [40, 108],
      ].map(([x, y]) => (
        <g key={y} transform={`translate(${x} ${y})`}>
          <rect className={styles.paper} width="60" height="24" rx="12" />
          <path className={styles.thinLine} d="M14 12h32" />
        </g>
      ))}
    </>,
  ],
  [
    "ecommerce-detail-images",
    <>
      <Bottle x={104} />
      <path className={styles.accentLine} d="m114 58 52-26M114 62l56 68" />
      <clipPath id="skill-detail">
        <circle cx="208" cy="82" r="58" />
      </clipPath>
      <circle className={styles.paper} cx="208" cy="82" r="58" />
      <g clipPath="url(#skill-detail)">
        <Bottle x={208} y={318} size={2.5} />
      </g>
      <circle className={styles.accentLine} cx="208" cy="82" r="58" />
    </>,
  ],
  [
    "ecommerce-size-images",
    <>
      <Bottle x={160} y={140} size={1.05} />
      <path className={styles.accentLine} d="M216 30v108m-8-108h16m-16 108h16M136 160h48m-48-7v14m48-14v14" />
      <path className={styles.thinLine} d="M230 84h24" />
    </>,
  ],
  [
    "ecommerce-use-case-images",
    <>
      <rect className={styles.sky} x="34" y="30" width="118" height="120" rx="10" />
      <circle className={styles.warm} cx="64" cy="58" r="12" />
      <path className={styles.sand} d="M34 128q60-18 118 0v12a10 10 0 0 1-10 10H44a10 10 0 0 1-10-10Z" />
      <Bottle x={106} y={140} size={0.75} />
      <rect className={styles.night} x="168" y="30" width="118" height="120" rx="10" />
      <path className={styles.sand} d="M206 46a14 14 0 1 0 10 20 12 12 0 0 1-10-20Z" />
      <path className={styles.wood} d="M168 130h118v10a10 10 0 0 1-10 10h-98a10 10 0 0 1-10-10Z" />
      <Bottle x={242} y={136} size={0.75} />
    </>,
  ],
  [
    "ecommerce-ai-model-images",
    <>
      <Person x={150} y={180} size={1.35}>
        <Bottle x={50} y={-38} size={0.42} />
      </Person>
      <Sparkle x={82} y={60} size={1.3} />
      <Sparkle x={246} y={44} />
    </>,
  ],
  [
    "ecommerce-model-replace-images",
    <>
      <Person x={66} y={180} size={1.1}>
        <Bottle x={50} y={-38} size={0.42} />
      </Person>
      <Swap />
      <Person x={232} y={180} size={1.1} other>
        <Bottle x={50} y={-38} size={0.42} />
      </Person>
    </>,
  ],
  [
    "ecommerce-pose-variant-images",
    <>
      <Person x={56} y={180} size={0.95}>
        <Bottle x={50} y={-38} size={0.42} />
      </Person>
      <Person x={156} y={180} size={0.95} arm="l18-8 4-26">
        <Bottle x={42} y={-82} size={0.42} />
      </Person>
      <Person x={256} y={180} size={0.95} arm="l8 22-26 6">
        <Bottle x={0} y={-18} size={0.42} />
      </Person>
    </>,
  ],
  [
    "ecommerce-product-replace-images",
    <>
      <Table />
      <Bottle x={84} y={156} faint />
      <Swap />
      <Bag x={236} y={158} size={1.15} />
    </>,
  ],
]);
