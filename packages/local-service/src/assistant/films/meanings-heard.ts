import { meanOf } from '@kavrix/request-reader'

import { type LikelyPassage, type Part, sharedMsOf } from '../../choosing/index.ts'
import type { KnownMeanings } from '../../meaning/known-meanings.ts'
import { isMood } from '../../requests/index.ts'
import type { Facts } from '../wish/facts.ts'
import type { WordsHeard } from './words-heard.ts'

/** What is known of the meaning of what films say: nothing where nobody looks for that */
export const meaningsHeard = (
  { heardIn, heardOf, sentencesWithin }: WordsHeard,
  partsOf: (projectId: string) => Part[],
  knownMeanings?: Pick<KnownMeanings, 'passagesOf' | 'nearnessIn' | 'kindsIn'>,
): Pick<Facts, 'meantIn' | 'toldOf' | 'kindsOf' | 'nearnessOf'> => ({
  meantIn: (name, projectIds) => {
    const shown = projectIds.map(partsOf)
    const used = [...new Set(shown.flat().map(({ mediaId }) => mediaId))]
    const heard = heardOf(used)
    const found = (heard.length > 0 && knownMeanings?.passagesOf(name, heard)) || []
    // Who names the moose means no clip in which nobody speaks of it.
    const isSaid = found[0]?.isSaid && !isMood(name)
    const passages = isSaid ? found.filter((each) => each.isSaid) : found
    const isShown = ({ around }: LikelyPassage, parts: Part[]): boolean =>
      parts.some((part) => part.mediaId === around.mediaId && sharedMsOf(part, around) > 0)
    return shown.map((parts) => passages.find((each) => isShown(each, parts))?.likeness ?? 0)
  },
  toldOf: (name, stories) => {
    const heard = heardOf([...new Set(stories.map(({ mediaId }) => mediaId))])
    const passages = knownMeanings && heard.length > 0 ? knownMeanings.passagesOf(name, heard) : []
    const isOf = ({ mediaId, startMs }: LikelyPassage, story: Part): boolean =>
      mediaId === story.mediaId && startMs >= story.startMs && startMs < story.endMs
    return (
      passages && stories.map((story) => passages.find((each) => isOf(each, story))?.likeness ?? 0)
    )
  },
  kindsOf: (parts) => {
    const video = heardIn(parts[0]!.mediaId)
    if (!video || !knownMeanings) return new Float32Array()
    const kinds = knownMeanings.kindsIn(video)
    const own = kinds && sentencesWithin(video, parts).flatMap((at) => kinds[at] ?? [])
    return own && (own.length > 0 ? meanOf(own) : new Float32Array())
  },
  nearnessOf: (phrases, parts) => {
    const video = heardIn(parts[0]!.mediaId)
    if (!video || !knownMeanings) return {}
    const near = phrases.map((phrase) => knownMeanings.nearnessIn(phrase, video))
    if (near.includes(undefined)) return undefined
    const inside = sentencesWithin(video, parts)
    if (inside.length === 0) return {}
    const nearest = near.map((ofAll) => Math.max(...inside.map((at) => ofAll![at] ?? 0)))
    return Object.fromEntries(phrases.map((phrase, at) => [phrase, nearest[at]!]))
  },
})
