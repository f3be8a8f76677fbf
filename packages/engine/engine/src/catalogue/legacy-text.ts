/*
 * Helps to translate the text styles of older projects: tables that map or group their fields, and
 * functions that normalize single values. Colours end up as strings that the document's Color
 * schema accepts or as hex built here, and a value that is neither throws. Font sizes fall back to
 * a default instead. The remaining functions derive an animator's rest pose, a texture key and the
 * backgrounds other than boxes.
 */
import {
  Color,
  parseCssColor,
  type Pose,
  type TextBackground,
  type TextStyle,
} from '@kavrix/editor-document'
import colorNames from 'color-name'

/** The part before the dot names the style group that the track needs. */
export const TEXT_TRACK_PATHS = {
  strokeThickness: 'stroke.width',
  dropShadowDistance: 'shadow.distance',
  dropShadowBlur: 'shadow.blur',
  dropShadowAlpha: 'shadow.opacity',
  dropShadowAngle: 'shadow.angle',
  wordWrapWidth: 'wrap.width',
} as const

/**
 * The group names are those before the dot in TEXT_TRACK_PATHS; glow has no track there.
 */
export const TEXT_STYLE_GROUPS = {
  stroke: ['stroke', 'strokeThickness'],
  shadow: [
    'dropShadow',
    'dropShadowColor',
    'dropShadowAlpha',
    'dropShadowAngle',
    'dropShadowBlur',
    'dropShadowDistance',
    'dropShadowStrength',
  ],
  glow: ['glow', 'glowColor', 'glowRadius', 'glowStrength', 'glowBlend'],
  wrap: ['wordWrap', 'wordWrapWidth'],
} as const

/** Known, and without a counterpart in the document. */
export const PASSTHROUGH_TEXT_FIELDS: readonly string[] = [
  'breakWords',
  'fontVariant',
  'leading',
  'lineJoin',
  'miterLimit',
  'padding',
  'textBaseline',
  'trim',
  'whiteSpace',
]

export const BACKGROUND_ANIMATION_EASINGS = {
  fade: 'power2.out',
  'scale-pop': 'back.out(1.7)',
  wipe: 'power2.out',
  expand: 'power2.out',
  slide: 'power3.out',
  rotate: 'back.out(1.4)',
  draw: 'power1.inOut',
} as const

export const SLIDE_DIRECTIONS = {
  ltr: [-1, 0],
  rtl: [1, 0],
  ttb: [0, -1],
  btt: [0, 1],
  center: [0, 0],
} as const

const LEGACY_FONT_SIZE = 26
const FNV_OFFSET = 0xcbf29ce484222325n
const FNV_PRIME = 0x100000001b3n

export function normalizeTextColor(value: unknown): string {
  // 255 becomes "#0000ff"; without the padding it would be "#ff", which is no colour. Fractions,
  // negative numbers and anything above 0xffffff fall through to the error.
  if (typeof value === 'number' && Number.isInteger(value) && value >= 0 && value <= 0xffffff) {
    return `#${value.toString(16).padStart(6, '0')}`
  }
  if (typeof value === 'string') {
    // Accepted text keeps its own spelling; only rejected text is trimmed, put in lower case and
    // tried again.
    if (Color.safeParse(value).success) return value
    const color = looseColorOf(value.trim().toLowerCase())
    if (color) return color
  }
  throw new Error(`Invalid text color ${String(value)}`)
}

function looseColorOf(text: string): string | undefined {
  if (text === 'transparent') return '#00000000'
  // The own-key test keeps words such as "constructor" from being taken for colour names.
  if (Object.hasOwn(colorNames, text)) return hexOf(colorNames[text as keyof typeof colorNames])
  if (!Color.safeParse(text).success) return undefined
  // Channels are scaled from 0–1 to bytes: 0.5 gives 127.5, rounded to 128, written as "80". An
  // alpha of 255 is then dropped, so opaque colours have six digits and others eight.
  const bytes = parseCssColor(text).map((channel) => Math.round(channel * 255))
  return hexOf(bytes[3] === 255 ? bytes.slice(0, 3) : bytes)
}

const hexOf = (bytes: readonly number[]): string =>
  `#${bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('')}`

export function fontSizeValue(value: unknown): number {
  // "24px" gives 24, and text that does not begin with a number gives 26.
  return typeof value === 'number' ? value : parseFloat(String(value)) || LEGACY_FONT_SIZE
}

/**
 * Gives each animated field its neutral value, so { opacity: 0, y: 20 } rests at { opacity: 1, y:
 * 0 }. The range and the fill colour have no neutral number and are left out.
 */
export function animatorRestPose(pose: Pose): Pose {
  const rest = Object.keys(pose)
    .filter((field) => field !== 'charRange' && field !== 'fillColor')
    .map((field) => [field, ['opacity', 'scaleX', 'scaleY'].includes(field) ? 1 : 0])
  // A pose must animate something.
  return rest.length === 0 && pose.fillColor !== undefined ? { x: 0 } : Object.fromEntries(rest)
}

/** Names the picture of a textured background after its address. */
export function textTextureKey(text: string): string {
  let hash = FNV_OFFSET
  for (const character of text) {
    // The exclusive-or comes before the multiplication, and the product is cut to 64 bits at each
    // step, since a BigInt would otherwise keep growing. The loop takes whole code points, so an
    // emoji outside the basic plane is one step. Any change here changes the keys.
    hash = BigInt.asUintN(64, (hash ^ BigInt(character.codePointAt(0)!)) * FNV_PRIME)
  }
  return `text-texture:${hash.toString(16).padStart(16, '0')}`
}

export function drawnBackgrounds(
  style: Pick<TextStyle, 'backgrounds'>,
): TextBackground[] | undefined {
  const drawn = style.backgrounds?.filter(({ look }) => look.kind !== 'box')
  // No list, an empty one and one with only boxes all give undefined, so a caller has one case to
  // test.
  return drawn?.length ? drawn : undefined
}
