import type { HeardVideo } from '../media/heard-video.ts'
import { askedOf } from '../requests/index.ts'
import type { Brief } from './brief.ts'
import { choiceOf, type Circumstances } from './choice.ts'
import type { Moment, Taken } from './clips.ts'
import { rangeOf, type Shown } from './kept-stories.ts'
import { type Meant, NOTHING_MEANT } from './meant-passages.ts'
import { namedPartsIn } from './named-parts.ts'
import { tidyVideoOf } from './tidying.ts'

/** What a conversation has shown so far, and what may be meant by topics that nobody names. */
type Known = { taken?: Taken[]; shown?: Shown; meant?: Meant }

type Mapping = (parts: Taken[]) => Taken[]

/** The same in the times of videos that are shorter. */
function inTimesOf(
  toTidy: Mapping,
  { shown, taken, likely, parts, leftOut }: Circumstances,
): Circumstances {
  const asOne = (part: Taken): Taken[] => {
    const all = toTidy([part])
    return all.length > 0 ? [rangeOf(all)] : []
  }
  return {
    taken: toTidy(taken),
    shown: shown && {
      ...shown,
      results: shown.results.map((result) => asOne(rangeOf(result))),
    },
    likely: likely.flatMap(asOne),
    parts: parts.flatMap(asOne),
    leftOut: toTidy(leftOut),
  }
}

/**
 * What becomes a result each. A change starts from the moments that were shown, and who asks for
 * more gets nothing that is taken.
 */
export function momentsFor(
  brief: Brief,
  videos: HeardVideo[],
  { taken = [], shown, meant = NOTHING_MEANT }: Known = {},
): Moment[] {
  const asked = askedOf(brief.request, brief.outputs)
  const named = namedPartsIn(asked.places, videos)
  const known: Circumstances = {
    taken,
    shown,
    likely: meant.wanted,
    parts: named.shown,
    leftOut: [...named.leftOut, ...meant.unwanted.map(({ around }) => around)],
  }
  if (!asked.isPauseless && !asked.isRetakeless) return choiceOf(brief, videos, asked, known)
  const tidy = videos.map((video) => tidyVideoOf(video, asked))
  const toTidy: Mapping = (parts) =>
    tidy.flatMap(({ video, stretchesOf }) =>
      parts.filter(({ mediaId }) => mediaId === video.source.mediaId).flatMap(stretchesOf),
    )
  const tidied = tidy.map(({ video }) => video)
  const choice = choiceOf(brief, tidied, asked, inTimesOf(toTidy, known))
  return choice.map((moment) => {
    const { source, startMs, endMs, sequels = [] } = moment
    const [opening, ...others] = [{ source, startMs, endMs }, ...sequels].flatMap((part) =>
      tidy
        .filter(({ video }) => video.source === part.source)
        .flatMap(({ partsOf }) => partsOf(part)),
    )
    return { ...moment, ...opening, sequels: others }
  })
}
