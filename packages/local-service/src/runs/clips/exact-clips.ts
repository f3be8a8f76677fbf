import {
  type Part,
  speechIn,
  spokenMomentIn,
  titlesShowing,
  wordsWithin,
} from '../../choosing/index.ts'
import { type HeardVideo, wordsIn } from '../../media/heard-video.ts'
import type { Asked } from '../../requests/index.ts'
import { behindCut, tidyVideoOf } from '../film/tidying.ts'
import type { ShownClip } from '../record/changed-clips.ts'
import { type NextPart, rangeOf, toldPartsOf } from '../record/taken.ts'
import { uncounted } from './counted-titles.ts'
import { type Moment, spokenClipOf } from './moment.ts'
import { silentMomentsOf } from './silent-moments.ts'

/** A title is the beginning of a sentence, or what of it fits on a picture. */
export const isSaid = (title: string, said: string): boolean =>
  said.toLowerCase().includes(title.replace(/…$/, '').toLowerCase())

/** A clip of just these parts, under its name as long as that is said in it; nothing without its film. */
export function clipShowing(
  shown: Part[],
  { title, request }: Pick<ShownClip, 'title' | 'request'>,
  videos: HeardVideo[],
): Moment | undefined {
  const parts = toldPartsOf(shown)
  const video = videos.find(({ source }) => source.mediaId === parts[0]?.mediaId)
  if (!video) return undefined
  const { source } = video
  const [{ startMs, endMs }, ...others] = parts as [Part, ...Part[]]
  const sequels = others.map((part): NextPart => {
    return { source, startMs: part.startMs, endMs: part.endMs, isCut: true }
  })
  const speech = speechIn({ videos, barred: [] }, video)
  const spoken = spokenMomentIn(speech, rangeOf(parts))
  const [clip] = spoken
    ? [spokenClipOf(spoken, source)]
    : silentMomentsOf(source, [{ startMs, endMs }], request)
  const words = parts.flatMap((part) => wordsWithin(wordsIn(video), part))
  const said = words.map(({ text }) => text).join(' ')
  const name = uncounted(title)
  const told = name && isSaid(name, said) ? name : titlesShowing(speech, parts)[0]
  const named = spoken && told && { title: told, headline: told }
  return { ...clip!, ...named, startMs, endMs, sequels }
}

/**
 * A finished clip of which somebody has said where it begins and ends: it shows just that, whatever else
 * its request leaves out, and at most loses its pauses.
 */
export function clipAsCut(clip: ShownClip, videos: HeardVideo[], asked: Asked): Moment | undefined {
  const moment = clipShowing(clip.parts, clip, videos)
  const video = videos.find(({ source }) => source === moment?.source)
  if (!moment || !video) return undefined
  const { stretchesOf, partsOf } = tidyVideoOf(video, { ...asked, isRetakeless: false, places: [] })
  const { mediaId } = video.source
  const [first, ...sequels] = [moment, ...moment.sequels!].flatMap(
    ({ isCut, startMs, endMs }: NextPart) =>
      behindCut(stretchesOf({ mediaId, startMs, endMs }).flatMap(partsOf), isCut),
  )
  const { aspect, projectId } = clip
  const { topics } = clip.parts[0]!
  return { ...moment, ...first, sequels, aspect, projectId, topics, isKept: true, isExact: true }
}
