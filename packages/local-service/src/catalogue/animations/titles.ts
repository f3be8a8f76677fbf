/*
 * Composes the catalogue's titles in two ways. Through `alone`, a title is one text clip with its
 * own entrance and exit. The others put a fixed word or sign, as a text clip, over a Lottie clip
 * whose shapes and text layers hold the words to be changed. In those, coordinates count from the
 * clip's top left corner and the label has to repeat the position of the shape that it sits on, so
 * moving one means moving the other. Delays in frames let the plates come before the words.
 */
import {
  animatedTextOf,
  animator,
  arrive,
  COLOURS,
  grow,
  labelClip,
  lottieClip,
  textClip,
  visit,
  widen,
} from './animated-text.ts'
import { box, disc, fill, type Pair, polygon, shapeLayer, stroke, textLayer } from './lottie.ts'

/**
 * These belong to the palette that `animatedTextOf` adds to a title with several clips. Colours
 * written out as hex below are outside it, and they occur only in titles of a single clip, which
 * get no palette.
 */
const { ink, accent, sun, mint, paper, violet } = COLOURS

/**
 * Spread first in a look, so that a field after it wins: the role in the lower third becomes 500
 * and the tip 800.
 */
const POPPINS = { family: 'Poppins', weight: 700 }
/**
 * Fields written after the spread replace these. The first title does so with a blur of 0, full
 * alpha and a distance of 12, which turns the soft shadow into a hard, offset copy of the letters.
 */
const SOFT_SHADOW = {
  dropShadow: true,
  dropShadowAlpha: 0.5,
  dropShadowBlur: 14,
  dropShadowDistance: 4,
}
/**
 * `animator` spreads its last argument over its defaults, so this replaces the usual ease. The
 * back ease runs past the target before it settles, so each letter swells a little beyond full
 * size.
 */
const OVERSHOOT = { timeGsapEase: 'back.out(1.7)' }

/**
 * The animators are applied in the order given here, the entrance and then the exit. With just one
 * clip, `animatedTextOf` writes a single row.
 */
const alone = (text: string, style: object, ...animators: object[]) =>
  animatedTextOf(textClip(text, [0, 0], style, animators))

/** Longer words break into lines that an upright video holds. A background would be as wide. */
const IN_LINES = { wordWrap: true, wordWrapWidth: 980 }

/**
 * A text inside a group cannot be retyped, so the words that people will change are either a clip
 * by themselves or text layers of the group's animation.
 */
export const TITLES = {
  'big-news': () =>
    alone(
      'BIG NEWS',
      {
        fontFamily: 'Anton',
        fontSize: 210,
        ...IN_LINES,
        fill: [sun, '#ff8a3d'],
        stroke: ink,
        strokeThickness: 14,
        ...SOFT_SHADOW,
        dropShadowAlpha: 1,
        dropShadowBlur: 0,
        dropShadowDistance: 12,
        dropShadowColor: ink,
      },
      animator('in', 'chars', { scaleX: 0, scaleY: 0, opacity: 0 }, OVERSHOOT),
      animator('out', 'chars', { y: 60, opacity: 0 }),
    ),

  'after-hours': () =>
    alone(
      'After hours',
      {
        fontFamily: 'Yellowtail',
        fontSize: 170,
        ...IN_LINES,
        fill: '#fff0fa',
        glow: true,
        glowColor: '#ff2da6',
        glowRadius: 0.22,
        glowStrength: 3,
      },
      animator('in', 'chars', { opacity: 0 }, { stagger: 0.8, duration: 0.9 }),
      animator('out', 'words', { opacity: 0, blur: 12 }),
    ),

  'sticky-note': () =>
    alone(
      'Wait for it…',
      {
        fontFamily: 'Caveat Brush',
        fontSize: 140,
        fill: ink,
        background: [
          {
            kind: 'shape',
            box: { shape: 'tape', padding: [0.15, 0.5, 0.15, 0.5], rotation: -2 },
            fill: { color: sun },
            animation: {
              in: { kind: 'expand', direction: 'center', duration: 0.35 },
              out: { kind: 'fade', duration: 0.3 },
            },
          },
        ],
      },
      animator('in', 'chars', { opacity: 0, y: 16 }, { delay: 0.15, stagger: 0.7 }),
      animator('out', 'words', { opacity: 0 }, { duration: 0.3, stagger: 0 }),
    ),

  // The line break is part of the text, so the title starts with two lines, and wrapping only adds
  // breaks to longer words. It enters word by word over 1.2 seconds and leaves by whole lines over
  // 0.6, both in place of the shorter durations that `animator` would set.
  editorial: () =>
    alone(
      'A slower\nkind of morning',
      {
        fontFamily: 'Lora',
        fontWeight: '500',
        fontSize: 108,
        ...IN_LINES,
        lineHeight: 1.1,
        fill: '#fff8ec',
        ...SOFT_SHADOW,
      },
      animator('in', 'words', { opacity: 0, y: 30, blur: 10 }, { duration: 1.2 }),
      animator('out', 'lines', { opacity: 0, blur: 10 }, { duration: 0.6 }),
    ),

  'lower-third': () =>
    animatedTextOf(
      lottieClip(
        [880, 230],
        [
          shapeLayer('Plate', [box([860, 140], 18, [430, 0]), fill(paper)], {
            at: [10, 80],
            scale: widen(),
          }),
          shapeLayer('Strip', [box([620, 64], 14, [310, 0]), fill(ink)], {
            at: [10, 190],
            scale: widen(5),
          }),
          shapeLayer('Badge', [box([104, 104], 12), fill(accent)], {
            at: [80, 80],
            scale: grow(4),
          }),
          textLayer(
            'Name',
            'Jordan Rivera',
            { ...POPPINS, size: 76, colour: ink, isLeft: true, room: [10, 680] },
            arrive([160, 107], [-30, 0], 8),
          ),
          textLayer(
            'Role',
            'Founder and host',
            { ...POPPINS, weight: 500, size: 38, colour: paper, isLeft: true, room: [10, 560] },
            arrive([38, 203], [-20, 0], 12),
          ),
        ],
      ),
      labelClip('»', [80, 74], {
        fontFamily: 'Poppins',
        fontWeight: '700',
        fontSize: 88,
        fill: paper,
      }),
    ),

  // The plate's box is centred on the layer's position and only its height starts at 0, so it
  // opens up and down from the middle like a shutter. The title follows at frame 7 and the rule at
  // frame 12. The title's room of 400 to each side covers 60 to 860, within the plate's 10 to 910,
  // so longer words have a margin.
  chapter: () =>
    animatedTextOf(
      lottieClip(
        [920, 400],
        [
          shapeLayer('Plate', [box([900, 380], 28), fill(ink)], {
            at: [460, 200],
            scale: visit<Pair>([100, 0], [100, 100]),
          }),
          shapeLayer('Rule', [box([140, 8], 4), fill(mint)], { at: [460, 320], scale: widen(12) }),
          textLayer(
            'Title',
            'HOW IT STARTED',
            {
              family: 'Bebas Neue',
              weight: 400,
              size: 140,
              colour: paper,
              tracking: 20,
              room: [400, 400],
            },
            arrive([460, 270], [0, 30], 7),
          ),
        ],
      ),
      labelClip('CHAPTER', [460, 100], {
        fontFamily: 'Poppins',
        fontWeight: '600',
        fontSize: 40,
        letterSpacing: 0.3,
        fill: mint,
      }),
    ),

  // The layer's position is the tip of the bubble's tail, so the bubble grows out of that point.
  // From [130, 470] the box covers 10 to 890 across and 80 to 410 down. The tail starts at -62
  // while the box ends at -60: this overlap of 2 prevents a seam between them, and one fill paints
  // both. The seal, the quote and the author follow at frames 6, 9 and 13. The quotation mark is a
  // clip of its own over the seal, so its place depends on the seal's.
  quote: () =>
    animatedTextOf(
      lottieClip(
        [900, 480],
        [
          shapeLayer(
            'Bubble',
            [
              box([880, 330], 44, [320, -225]),
              polygon([
                [0, -62],
                [90, -62],
                [0, 0],
              ]),
              fill(paper),
            ],
            { at: [130, 470], scale: grow() },
          ),
          shapeLayer('Seal', [disc(124), fill(violet)], { at: [450, 76], scale: grow(6) }),
          textLayer(
            'Quote',
            'Start before you’re ready',
            { family: 'Lora', weight: 600, size: 64, colour: ink, room: [400, 400] },
            arrive([450, 250], [0, 20], 9),
          ),
          textLayer(
            'Author',
            'MAYA CHEN',
            { ...POPPINS, size: 32, colour: violet, tracking: 120, room: [400, 400] },
            arrive([450, 335], [0, 14], 13),
          ),
        ],
      ),
      labelClip('“', [450, 104], {
        fontFamily: 'Lora',
        fontWeight: '700',
        fontSize: 140,
        fill: paper,
      }),
    ),

  'quick-tip': () =>
    animatedTextOf(
      lottieClip(
        [940, 290],
        [
          shapeLayer('Shadow', [box([880, 170], 24), fill(ink)], {
            at: [482, 192],
            scale: grow(2),
          }),
          shapeLayer('Plate', [box([880, 170], 24), stroke(ink, 8), fill(sun)], {
            at: [466, 176],
            scale: grow(),
          }),
          shapeLayer('Tab', [box([190, 80], 40), stroke(ink, 8), fill(accent)], {
            at: [160, 76],
            scale: grow(6),
          }),
          textLayer(
            'Tip',
            'Light your face first',
            { ...POPPINS, weight: 800, size: 72, colour: ink, room: [400, 400] },
            arrive([466, 208], [0, 20], 8),
          ),
        ],
      ),
      labelClip('TIP', [160, 76], {
        fontFamily: 'Poppins',
        fontWeight: '800',
        fontSize: 48,
        letterSpacing: 0.08,
        fill: paper,
      }),
    ),
}
