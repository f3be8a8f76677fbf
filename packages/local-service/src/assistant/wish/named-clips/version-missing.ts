import { SHAPE, shapeIn } from '../../../requests/index.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { placesCalled } from './clips-about.ts'

const SHAPED_TOO = new RegExp(
  String.raw`\b(?:the|an?) (?<shape>${SHAPE}) (?<name>[\p{L}'’ -]{2,30}?)(?= (?:too|also|as well)\b)`,
  'giu',
)

/** "I want the upright stove as well", where that is only there in another shape: it is to come in this one. */
export const withMissingTold = (text: string, clips: PresentPlan): string =>
  text.replaceAll(SHAPED_TOO, (...found) => {
    const { shape, name } = found.at(-1) as { shape: string; name: string }
    const places = placesCalled(name, clips)
    const isThere = places.some((at) => clips.shapes?.[at] === shapeIn(shape))
    return places.length === 0 || isThere ? (found[0] as string) : `the ${name} in ${shape}`
  })
