import { isPlainObject } from './legacy-values.ts'

const HEX_COLOR_PATTERN = /^#(?:[0-9a-f]{3,4}|[0-9a-f]{6}|[0-9a-f]{8})$/i

export const COLOR_KEYS: readonly string[] = [
  'color',
  'fill',
  'fillColor',
  'stroke',
  'strokeColor',
  'dropShadowColor',
  'shadowColor',
  'backgroundColor',
  'borderColor',
  'shapeColor',
  'tint',
]

/** The field that holds the alpha of each colour field. */
export const COLOR_ALPHA_KEYS: Readonly<Record<string, string>> = {
  ...Object.fromEntries(COLOR_KEYS.map((key) => [key, `${key}Alpha`])),
  backgroundColor: 'backgroundOpacity',
  borderColor: 'borderAlpha',
  dropShadowColor: 'dropShadowAlpha',
}

export const CAPTION_STYLE_KEYS = ['baseStyle', 'activeWordStyle', 'activeLineStyle'] as const

/** To be compared in lower case, with "_" read as "-". */
export const LOTTIE_COLOR_PROPERTY_TYPES: ReadonlySet<string> = new Set([
  'fill-color',
  'stroke-color',
  'gradient-fill-color',
  'gradient-stroke-color',
])

export const TRANSITION_WALK_SKIP_KEYS: ReadonlySet<string> = new Set([
  'authoringPalette',
  'overlayUrl',
  'url',
  'opacity',
])

export const INHERITABLE_RUN_COLOR_KEYS = ['stroke', 'dropShadowColor', 'glowColor'] as const

/** Colours at these paths have no paint in the document, and that is no loss. */
export const CAPTION_REFERENCE_PATH = /\.customData\.(?:captionReferences?|clipReference)[[.]/
export const SHAPE_COLOR_PATH = /\.style\.shapeColor$/

export type ColorForm = 'string' | 'number' | 'vector'
export type ColorHolder = Record<string, unknown> | unknown[]

export type ColorVisit = {
  holder: ColorHolder
  key: string | number
  color: string
  path: string
  form: ColorForm
}

/** The importer's walk over the colours of a saved fragment. */
export type StyleColorWalk<Source> = (source: Source, visit: (found: ColorVisit) => void) => void

export function expandHexColor(text: string): string {
  const lower = text.toLowerCase()
  return /^#.{3,4}$/.test(lower) ? lower.replace(/[^#]/g, '$&$&') : lower
}

export function isVisibleHexColor(value: unknown): value is string {
  if (typeof value !== 'string' || !HEX_COLOR_PATTERN.test(value)) return false
  return expandHexColor(value).slice(7) !== '00'
}

export function writeColor(
  holder: ColorHolder,
  key: string | number,
  color: string,
  form: ColorForm,
): void {
  const packed = parseInt(expandHexColor(color).slice(1, 7), 16)
  if (form === 'vector' && !isPlainObject(holder)) {
    const alpha = holder.length === 4 && typeof holder[3] === 'number' ? [holder[3]] : []
    const channels = [16, 8, 0].map((shift) => ((packed >> shift) & 0xff) / 255)
    holder.splice(0, holder.length, ...channels, ...alpha)
  } else {
    Reflect.set(holder, key, form === 'number' ? packed : color)
  }
}

export function listStyleColors<Source>(
  source: Source,
  walk: StyleColorWalk<Source>,
): { path: string; color: string; kind: ColorForm }[] {
  const found: ColorVisit[] = []
  walk(source, (visit) => found.push(visit))
  return found.map(({ path, color, form }) => ({ path, color, kind: form }))
}

/** Changes the fragment in place and gives the paths that it changed. */
export function replaceStyleColor<Source>(
  source: Source,
  color: string,
  replacement: string,
  walk: StyleColorWalk<Source>,
): string[] {
  const wanted = expandHexColor(color)
  const paths: string[] = []
  walk(source, (found) => {
    if (expandHexColor(found.color) !== wanted) return
    writeColor(found.holder, found.key, replacement, found.form)
    paths.push(found.path)
  })
  return paths
}

/** The older editor bound a colour to a slot by equality; of two equal slots the first has it. */
export function paletteSlotPaths<Source, Slot>(
  source: Source,
  slots: Iterable<readonly [slot: Slot, color: string]>,
  walk: StyleColorWalk<Source>,
): { sourcePath: string; slot: Slot }[] {
  // One walk and no copy: a caption's fragment holds all its words.
  const found = listStyleColors(source, walk)
  const claimed = new Map<string, Slot>()
  for (const [slot, slotColor] of slots) {
    const wanted = expandHexColor(slotColor)
    for (const { path, color } of found) {
      if (expandHexColor(color) === wanted && !claimed.has(path)) claimed.set(path, slot)
    }
  }
  return [...claimed].map(([sourcePath, slot]) => ({ sourcePath, slot }))
}
