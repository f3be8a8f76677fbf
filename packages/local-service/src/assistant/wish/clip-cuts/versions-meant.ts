import { doMeet } from '../../../choosing/index.ts'
import { tellingStemsIn } from '../../../english/words.ts'
import { shapeIn } from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { placesAbout } from '../named-clips/clips-about.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { NamedClips } from './clip-cuts.ts'
import type { ClipsCalled } from './clips-known.ts'

const ANY_CLIP = /\b(?:ones?|clips?|videos?|versions?|stor(?:y|ies))\b/gi

/** "The camel one", but not "the last camel one" or "the short one" */
function isOnlyCalled(words: string): boolean {
  const telling = tellingIn(words)
  const said = tellingStemsIn(words.replaceAll(ANY_CLIP, ' '))
  return telling.length > 0 && said.length === telling.length
}

/** Clips by their ids; of these, perhaps only the versions that a plan makes in this shape */
type VersionsMeant = Pick<NamedClips[number], 'projectIds' | 'aspect'>

/**
 * The clips that some words name. What is said of the sentences of a clip holds for all its versions: for those in the
 * shape that it is called by, or else those that an open plan changes, where it changes any. "The wide one" is a version
 * of the clip that was named `last`, if that has one.
 */
export function versionsMeant(
  words: string,
  called: ClipsCalled,
  facts: Facts,
  last: string[] = [],
): VersionsMeant {
  const { ids, clips, touched = [], made = [] } = called
  const idsOf = (places: number[]): string[] => places.map((at) => ids[at]!)
  const named = placesNamed(words, clips)
  const shape = shapeIn(words)
  const isBare = shape !== undefined && tellingIn(words).length === 0
  if (isBare ? last.length === 0 : !shape && !isOnlyCalled(words))
    return { projectIds: idsOf(named) }
  const about = isBare
    ? last.map((id) => ids.indexOf(id))
    : named.length > 0
      ? named
      : placesAbout(words, clips)
  const isVersion = (at: number, other: number): boolean =>
    at === other ||
    facts
      .partsOf(ids[at]!)
      .some((part) => facts.partsOf(ids[other]!).some((each) => doMeet(each, part)))
  // Of two that are called so, nobody knows which is meant.
  if (named.length === 0 && !about.every((at) => isVersion(at, about[0]!)))
    return { projectIds: [] }
  const versions = [...ids.keys()].filter((at) => about.some((each) => isVersion(at, each)))
  if (!shape) {
    const changing = versions.filter((at) => touched.includes(ids[at]!))
    return { projectIds: idsOf(changing.length > 0 ? changing : versions) }
  }
  const own = versions.filter((at) => clips.shapes?.[at] === shape)
  if (own.length > 0) return { projectIds: idsOf(own) }
  const planned = made.filter(
    ({ projectId, aspect }) => aspect === shape && versions.includes(ids.indexOf(projectId)),
  )
  return planned.length > 0
    ? { projectIds: planned.map(({ projectId }) => projectId), aspect: shape }
    : { projectIds: isBare ? idsOf(named) : [] }
}
