import type { HeardVideo } from '../../media/heard-video.ts'
import type { Asked } from '../../requests/index.ts'
import type { ShownClip } from '../record/changed-clips.ts'
import { type NextPart, rangeOf, type Taken, toldPartsOf } from '../record/taken.ts'
import { cutsOf } from './cuts.ts'
import type { RunFilm } from './run-film.ts'
import { behindCut, tidyVideoOf } from './tidying.ts'
import type { TopicPassage } from './wanted-passages.ts'

/** The same film in other times, as `partsOf` tells them. */
function retimed(film: RunFilm, videos: HeardVideo[], partsOf: (part: Taken) => Taken[]): RunFilm {
  const asOne = (part: Taken): Taken[] => {
    const all = partsOf(part)
    return all.length > 0 ? [{ ...part, ...rangeOf(all) }] : []
  }
  const { changed } = film
  const retimedClip = (clip: ShownClip): ShownClip => ({
    ...clip,
    parts: toldPartsOf(clip.parts).flatMap(asOne),
  })
  return {
    ...film,
    videos,
    barred: film.barred.flatMap(partsOf),
    named: film.named.flatMap(asOne),
    outside: film.outside.flatMap(partsOf),
    shown: film.shown.flatMap(partsOf),
    told: film.told.flatMap((story) => {
      const parts = story.parts?.flatMap((part) => asOne({ ...part, mediaId: story.mediaId }))
      return asOne(story).map((part) => ({ ...story, ...part, parts }))
    }),
    refused: film.refused.flatMap(asOne),
    changed: changed && {
      ...changed,
      clips: changed.clips.map(retimedClip),
      versions: changed.versions?.map(retimedClip),
    },
  }
}

/** A film as if nothing that is cut out of it wherever it stands had ever been filmed */
export type TidyFilm = {
  film: RunFilm
  /** What is left of a passage and its story */
  passageLeft: (passage: TopicPassage) => TopicPassage[]
  /** What to show of the real film for a part of the tidy one */
  filmed: (part: NextPart) => NextPart[]
}

/** Nothing where all stays as it was filmed. */
export function tidyFilmOf(film: RunFilm, asked: Asked, request: string): TidyFilm | undefined {
  const tidy = film.videos.map((video) => tidyVideoOf(video, asked, cutsOf(film, video, request)))
  if (tidy.every(({ video }, at) => video === film.videos[at])) return undefined
  const toTidy = (part: Taken): Taken[] =>
    tidy.flatMap(({ video, stretchesOf }) =>
      part.mediaId === video.source.mediaId ? stretchesOf(part) : [],
    )
  const videos = tidy.map(({ video }) => video)
  return {
    film: retimed(film, videos, toTidy),
    passageLeft: (passage) => {
      const left = toTidy(passage.around)
      // Where only the question names it, its answer is left.
      const [own = left[0]] = toTidy(passage)
      return own && left.length > 0 ? [{ ...passage, ...own, around: rangeOf(left) }] : []
    },
    filmed: ({ isCut, ...part }) =>
      behindCut(
        tidy
          .filter(({ video }) => video.source === part.source)
          .flatMap(({ partsOf }) => partsOf(part)),
        isCut,
      ),
  }
}
