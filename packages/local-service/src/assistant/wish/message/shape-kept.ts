import { SHAPE, shapeIn } from '../../../requests/index.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { placesNamed } from '../named-clips/named-clips.ts'

const STAYING = new RegExp(
  String.raw`(?<=^|[,.;:!?]\s|\b(?:and|but)\s)(?<only>(?:only|just) )?(?<name>[^,.;:!?]{2,40}?) (?<stays>stays?|remains?) (?:in )?(?<shape>${SHAPE})\b`,
  'giu',
)

/** "The goat stays wide", which it is: nothing is ordered of it, and "all upright, only the goat stays wide" throws none away. */
export const withShapeKept = (text: string, clips: PresentPlan): string =>
  text.replaceAll(STAYING, (...found) => {
    const { only, name, stays, shape } = found.at(-1) as Record<string, string>
    const places = placesNamed(name!, { ...clips, meant: undefined })
    const isSo = places.length > 0 && places.every((at) => clips.shapes?.[at] === shapeIn(shape!))
    if (!isSo) return found[0] as string
    return only && found.at(-3) !== 0 ? `except ${name}` : `${name} ${stays} as it is`
  })
