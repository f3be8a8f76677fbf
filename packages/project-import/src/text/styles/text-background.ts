/*
 * Converts one drawn background of a stored style into the document's form. `lookOf` picks the
 * fields that belong to the background's kind, with colours normalized and radius and opacity
 * brought into range, and the schema then checks the result. There are two ways to fail: errors
 * thrown while the parts are built go to the caller, whereas a refusal by the schema is reported
 * here and gives undefined.
 */
import { RunBackground, TextBackground } from '@kavrix/editor-document'
import { textTextureKey } from '@kavrix/engine/catalogue'

import type { AddAsset } from '../../asset-request.ts'
import { errorMessageOf, type ReportIssue } from '../../issues/index.ts'
import { listOf, recordOrEmpty, type SavedRecord } from '../../saved-values.ts'
import { validated } from '../validated.ts'
import { convertTextBackgroundAnimation } from './background-animation.ts'
import { backgroundPaintOf, withReadColor } from './gradients.ts'
import type { Around, TextPaintOptions } from './paint-options.ts'

const MAX_RADIUS = 0.5

/** One drawn background. Throws on an unknown kind or an unreadable colour. */
export function convertTextBackground(
  background: SavedRecord,
  around: Around,
  runStyle: boolean,
  { asset }: TextPaintOptions,
  report: ReportIssue,
): TextBackground | undefined {
  const { id, kind } = background
  const { padding, offset, rotation, crop } = recordOrEmpty(background.box)
  // Built outside the try below, so an unknown kind or an unreadable colour is thrown to the
  // caller and not reported here.
  const converted = {
    id: typeof id === 'string' && id !== '' ? id : undefined,
    around,
    look: { padding, offset, rotation, crop, ...lookOf(background, asset) },
    animation: convertTextBackgroundAnimation(background.animation, around, kind, report),
  }
  try {
    return validated<TextBackground>(runStyle ? RunBackground : TextBackground, converted)
  } catch (error) {
    const message = `${errorMessageOf(error)}; background dropped`
    report({ code: 'invalid-text-background', path: '', message, details: { kind } })
    return undefined
  }
}

/** What a look has no field for falls away when it is validated. */
function lookOf(background: SavedRecord, addTexture: AddAsset | undefined): SavedRecord {
  const { kind, seed } = background
  const box = recordOrEmpty(background.box)
  const fill = recordOrEmpty(background.fill)
  const radius = clamped(box.radius, MAX_RADIUS)
  const opacity = clamped(fill.opacity, 1)
  // Stroke and glow are functions so that their colours are read only for kinds that draw them: a
  // marker with an unreadable stroke colour still converts.
  const strokeOf = () => sizedEffectOf(background.stroke, 'width')
  const glowOf = () => sizedEffectOf(background.glow, 'radius')

  switch (kind) {
    case 'shape':
      return {
        kind,
        shape: box.shape ?? 'rect',
        radius,
        fill: backgroundPaintOf(fill.gradient, fill.color),
        opacity,
        stroke: strokeOf(),
        glow: glowOf(),
        shadows: shadowsOf(background),
        texture: textureOf(fill, addTexture),
        seed,
      }
    // The one kind that changes its name: it is stored as `radial-glow` and becomes `glow`.
    case 'radial-glow':
      return { kind: 'glow', glow: glowOf() }
    case 'marker': {
      const { thickness, wobble, tilt, passes, gaps, grain } = recordOrEmpty(background.marker)
      // `grain` stands in only when `gaps` is null or undefined; a `gaps` of 0 is kept.
      const strokes = { thickness, wobble, tilt, passes, gaps: gaps ?? grain }
      // No gradient is passed, so a marker takes just the plain colour of its fill.
      const color = backgroundPaintOf(undefined, fill.color)
      return { kind, fill: color, opacity, ...strokes, shadows: shadowsOf(background), seed }
    }
    case 'sketch': {
      const { loops, wobble, drift, tilt, front } = recordOrEmpty(background.sketch)
      // A single value becomes a list of one and a list stays as it is, while undefined stays
      // undefined instead of becoming a list that holds it.
      const sides = front === undefined ? undefined : [front].flat()
      return { kind, stroke: strokeOf(), loops, wobble, drift, tilt, front: sides, seed }
    }
    case 'frame': {
      const { corners, sides, arm } = recordOrEmpty(background.frame)
      return { kind, radius, stroke: strokeOf(), opacity, corners, sides, arm }
    }
    default:
      throw new Error(`Unknown text background kind ${kind}`)
  }
}

/** Saved styles keep a stroke or glow that was turned down to 0; the document leaves it out. */
function sizedEffectOf(effect: unknown, size: 'width' | 'radius'): SavedRecord | undefined {
  // Only a size of exactly 0 means off. An effect with no size goes on to the schema.
  return !effect || recordOrEmpty(effect)[size] === 0 ? undefined : withReadColor(effect)
}

function shadowsOf({ shadows }: SavedRecord): SavedRecord[] | undefined {
  if (!shadows) return undefined
  // The clamped opacity must come after the spread to replace the stored one; a stored value that
  // is no number becomes undefined.
  return listOf(shadows)
    .map(withReadColor)
    .map((shadow) => ({ ...shadow, opacity: clamped(shadow.opacity, 1) }))
}

function textureOf(fill: SavedRecord, addTexture: AddAsset | undefined) {
  const url = fill.textureUrl
  if (typeof url !== 'string' || url === '') return undefined
  // The look holds only this key, while the address itself goes to `addTexture`. Without that
  // callback the look still names the asset, but nothing is added.
  const assetId = textTextureKey(url)
  addTexture?.({ id: assetId, kind: 'image', source: { type: 'url', url } })
  return { assetId, scale: fill.textureScale, fit: fill.textureFit, slice: fill.slice }
}

/**
 * With a maximum of 1, 1.4 gives 1 and -0.2 gives 0. What is no number gives undefined, as if it
 * had not been stored.
 */
function clamped(value: unknown, max: number): number | undefined {
  return typeof value === 'number' ? Math.min(max, Math.max(0, value)) : undefined
}
