/*
 * Gathers the flat effect fields of a stored style into stroke, shadow, glow and wrap groups.
 * Stroke, shadow and glow are read through one lookup that falls back to the inherited style, and
 * each is left out when its values switch it off. A partial style yields only groups that it
 * mentions itself, and reports those that it mentions but that come out as off.
 */
import { normalizeTextColor, TEXT_STYLE_GROUPS } from '@kavrix/engine/catalogue'

import type { ReportIssue } from '../../issues/index.ts'
import type { SavedRecord } from '../../saved-values.ts'
import type { TextPaintOptions } from './paint-options.ts'

type EffectGroup = keyof typeof TEXT_STYLE_GROUPS
type ValueOf = (field: string) => unknown

/** The stroke, shadow, glow and wrap of a stored style, before validation. */
export function convertActiveCaptionEffects(
  style: SavedRecord,
  { keep = {}, inherit = {}, partial }: TextPaintOptions,
  wrapAllowed: boolean,
  report: ReportIssue,
): Partial<Record<EffectGroup, SavedRecord>> {
  // Only null and undefined fall back. A word with a thickness of 0 inside a caption with 4 reads
  // 0, so its stroke is off.
  const valueOf: ValueOf = (field) => style[field] ?? inherit[field]
  // Looks at the style alone, without the inherited values. One field is enough: a word that sets
  // just a stroke colour takes its thickness from the inherited style.
  const isMentioned = (group: EffectGroup) =>
    !partial || TEXT_STYLE_GROUPS[group].some((field) => style[field] !== undefined)

  const effects: Partial<Record<EffectGroup, SavedRecord>> = {}
  for (const [group, effectOf] of DRAWN_EFFECTS) {
    if (!isMentioned(group)) continue
    const effect = effectOf(valueOf, group !== 'glow' && keep[group] === true)
    if (effect) effects[group] = effect
    else if (partial && (group !== 'glow' || valueOf('glow') !== undefined)) {
      // A glow gets here only if `glow` itself has a value in either style; a lone `glowRadius`
      // switches nothing off.
      report({
        code: 'active-caption-effect-off',
        path: group,
        message: `An active caption style switches the caption's ${group} off; the format cannot say so, so the caption's ${group} stays`,
        details: { group },
      })
    }
  }
  // Wrapping is read from the style itself and is never inherited.
  if (wrapAllowed && isMentioned('wrap') && (style.wordWrap === true || keep.wrap)) {
    effects.wrap = { width: Number(style.wordWrapWidth ?? 100) }
  }
  return effects
}

const DRAWN_EFFECTS = [
  ['stroke', strokeOf],
  ['shadow', shadowOf],
  ['glow', glowOf],
] as const

function strokeOf(valueOf: ValueOf, isKept: boolean): SavedRecord | undefined {
  const width = Number(valueOf('strokeThickness') ?? 0)
  // Written as a negation so that a thickness that is not a number also counts as off. A kept
  // stroke passes even with a width of 0.
  if (!(width > 0 || isKept)) return undefined
  return { color: normalizeTextColor(valueOf('stroke') ?? '#000000'), width }
}

function shadowOf(valueOf: ValueOf, isKept: boolean): SavedRecord | undefined {
  if (valueOf('dropShadow') !== true && !isKept) return undefined
  return {
    color: normalizeTextColor(valueOf('dropShadowColor') ?? '#000000'),
    opacity: Number(valueOf('dropShadowAlpha') ?? 1),
    angle: Number(valueOf('dropShadowAngle') ?? Math.PI / 6),
    distance: Number(valueOf('dropShadowDistance') ?? 5),
    blur: Number(valueOf('dropShadowBlur') ?? 0),
    strength: Number(valueOf('dropShadowStrength') ?? 1),
  }
}

function glowOf(valueOf: ValueOf): SavedRecord | undefined {
  const radius = Number(valueOf('glowRadius') ?? 0)
  if (valueOf('glow') !== true || !(radius > 0)) return undefined
  return {
    color: normalizeTextColor(valueOf('glowColor') ?? '#ffffff'),
    radius,
    strength: Number(valueOf('glowStrength') ?? 1),
    blend: valueOf('glowBlend') ?? 'normal',
  }
}
