import { SHAPE } from '../../../requests/index.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { placesNamed } from '../named-clips/named-clips.ts'

const LISTED = new RegExp(
  String.raw`(?<=^|[.;!?]\s+|\n)(?<wanted>${SHAPE}|shorter|longer|out): (?<names>[^.:;!?\n]+)(?=$|[.;!?\n])`,
  'giu',
)
const JOINT = /\s*[,+&]\s*(?:and )?/g

/** "Wide: goat + roof. Out: ring" says of each clip what somebody else says behind its name. */
export const withNamesBefore = (text: string, clips: PresentPlan): string =>
  text.replaceAll(LISTED, (...found) => {
    const { wanted, names } = found.at(-1) as Record<'wanted' | 'names', string>
    const listed = names.trim().split(JOINT)
    const areClips = listed.every((name) => placesNamed(name, clips).length > 0)
    return areClips ? `${listed.join(' and ')} ${wanted.toLowerCase()}` : (found[0] as string)
  })
