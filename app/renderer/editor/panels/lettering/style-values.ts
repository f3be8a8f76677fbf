/*
 * Default looks for text styles, and small helpers that read or rebuild style values without
 * changing their input.
 */
import type { TextBackground, textBoxLook, TextStyle } from '@kavrix/editor-document'

export type BoxFields = Omit<NonNullable<ReturnType<typeof textBoxLook>>, 'kind'>

export const DEFAULT_STROKE = { color: '#000000', width: 4 }

export const DEFAULT_SHADOW = {
  color: '#000000',
  opacity: 1,
  angle: Math.PI / 6,
  distance: 5,
  blur: 4,
  strength: 1,
}

export function firstFamilyOf(family: TextStyle['fontFamily']): string {
  return (Array.isArray(family) ? family[0] : family) ?? ''
}

export function isBold(weight: TextStyle['fontWeight']): boolean {
  // Words other than `bold` become NaN, which fails the comparison, as does an unset weight; '700'
  // passes.
  return weight === 'bold' || Number(weight) >= 600
}

/** The backgrounds with this box, or with none; drawn looks stay. */
export function withBox(
  backgrounds: readonly TextBackground[] = [],
  box: BoxFields | undefined,
): TextBackground[] | undefined {
  const others = backgrounds.filter(({ look }) => look.kind !== 'box')
  // The new box goes first and replaces every earlier one, so one box remains at most.
  if (box) return [{ around: 'block', look: { ...box, kind: 'box' } }, ...others]
  return others.length > 0 ? others : undefined
}
