/*
 * Holds the arithmetic on poses: which value of a property is neutral, how to change every number
 * a pose sets, and how to mix two poses. An unset property counts as neutral when the other pose
 * sets it.
 */
import type { Pose } from './pose.ts'

type NumericProperty = Exclude<keyof Pose, 'fillColor' | 'charRange'>

const NUMERIC_PROPERTIES: readonly NumericProperty[] = [
  'opacity',
  'x',
  'y',
  'scaleX',
  'scaleY',
  'rotation',
  'skewX',
  'skewY',
  'blur',
  'tracking',
  'leading',
  'charOffset',
  'charValue',
]

/** The value of a property that changes nothing. */
export function neutralOf(property: NumericProperty): number {
  return property === 'opacity' || property === 'scaleX' || property === 'scaleY' ? 1 : 0
}

/** The numbers that a pose sets, each passed through a change. */
export function mapPoseNumbers(
  pose: Pose,
  change: (value: number, property: NumericProperty) => number,
): Pose {
  // Colour and character range aren't numbers and are left out of the copy. A caller that needs
  // them adds them again, as blendPoses does.
  const mapped: Pose = {}
  for (const property of NUMERIC_PROPERTIES) {
    const value = pose[property]
    if (value !== undefined) mapped[property] = change(value, property)
  }
  return mapped
}

export function blendPoses(earlier: Pose, later: Pose, progress: number): Pose {
  // The merged pose only tells which properties to visit. Opacity 0.2 blended halfway with a pose
  // that sets none gives 0.6.
  const blended = mapPoseNumbers({ ...earlier, ...later }, (_, property) => {
    const from = earlier[property] ?? neutralOf(property)
    return from + ((later[property] ?? neutralOf(property)) - from) * progress
  })
  // These can't be mixed, so they switch at the middle, where 0.5 already takes the later pose.
  const [nearer, farther] = progress < 0.5 ? [earlier, later] : [later, earlier]
  const fillColor = nearer.fillColor ?? farther.fillColor
  const charRange = nearer.charRange ?? farther.charRange
  if (fillColor !== undefined) blended.fillColor = fillColor
  if (charRange !== undefined) blended.charRange = charRange
  return blended
}
