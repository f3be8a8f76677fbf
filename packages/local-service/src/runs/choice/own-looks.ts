import { beside, doOverlap } from '../../choosing/index.ts'
import { type ClipLength, lengthToldIn } from '../../requests/index.ts'
import type { Brief } from '../brief.ts'
import { uncounted } from '../clips/counted-titles.ts'
import { type Moment, shownMsOf, storyTakenBy } from '../clips/moment.ts'
import { storyIn } from '../clips/story-in-length.ts'
import type { RunFilm } from '../film/run-film.ts'

/** Nobody misses the last second of ten. */
const NEARLY = 0.9

/** New clips of which some are to have another shape or length than the others. */
export function withOwnLooks(
  film: RunFilm,
  moments: Moment[],
  { clips = [], request, isForeseen }: Pick<Brief, 'clips' | 'request' | 'isForeseen'>,
  lengthOfAll?: ClipLength,
): Moment[] {
  const looks = clips.filter(({ becomes }) => becomes === 'new')
  return moments.map((moment) => {
    const { aspect, lasting = '', isAsLong } = (!moment.isKept && looks.shift()) || {}
    // What its plan has told is as long as it was told.
    const length = isForeseen && moment.isTold ? undefined : lengthToldIn(lasting)
    // Another version of it leaves it all of its story.
    const others = moments.flatMap((each) => (doOverlap(each, moment) ? [] : storyTakenBy(each)))
    const story = { ...storyTakenBy(moment), name: uncounted(moment.title) }
    // What somebody has named of it was chosen for that length.
    const isSo = moment.isExact && length && shownMsOf(moment) <= length.mostMs
    const [own = moment] =
      length && !isSo ? storyIn(beside(film, others), story, length, { request }) : []
    const wanted = length ?? (moment.isKept || isAsLong ? undefined : lengthOfAll)
    const isShort = wanted && shownMsOf(own) < wanted.leastMs * NEARLY
    const { topics } = moment
    return { ...own, topics, ...(aspect && { aspect }), ...(isShort && { isShort }) }
  })
}
