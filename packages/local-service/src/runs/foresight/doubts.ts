/*
 * Finds wanted topics whose best match is shown but barely beats the next one, and words a remark
 * for each. The topics come from the brief's shares, the passages from the meanings, and both
 * lists are joined by their place.
 */
import { filled, REPLIES } from '../../assistant/replies.ts'
import { doOverlap } from '../../choosing/index.ts'
import { isOfWholeFilms } from '../../film-names/film-words.ts'
import type { Meanings } from '../../meaning/likely-passages.ts'
import { type Asked, topicsSought } from '../../requests/index.ts'
import type { Brief } from '../brief.ts'
import type { Moment } from '../clips/moment.ts'
import { isDoubtful } from '../film/likeness.ts'
import type { RunFilm } from '../film/run-film.ts'
import { sharesFor } from '../film/told-topics.ts'

/** Whoever orders something gets what comes closest to it, and knows where that may as well be something else. */
export async function remarksOnDoubts(
  brief: Brief,
  asked: Asked,
  { videos }: RunFilm,
  moments: Moment[],
  meanings: Meanings,
): Promise<string[]> {
  if (brief.goal !== 'CLIPS' || asked.isSummary) return []
  const topics = sharesFor(brief, asked)
    .filter(({ count }) => count === 1)
    .flatMap(topicsSought)
    .filter(({ stems, isKind, near }) => !isOfWholeFilms(stems) && !isKind && !near)
  // Without topics the meanings aren't asked at all.
  const found = topics.length > 0 ? await meanings.passagesAbout(topics, videos) : []
  return topics.flatMap(({ phrase }, at) => {
    const [closest, ...others] = found[at] ?? []
    // A remark needs the closest passage in one of the moments, in the same film and overlapping
    // in time. Without a passage the comparison finds no moment, so nothing is said.
    const isShown = moments.some(
      (moment) => moment.source.mediaId === closest?.mediaId && doOverlap(moment, closest),
    )
    return closest && isShown && isDoubtful([closest, ...others])
      ? filled(REPLIES.remarks.closest, { topic: phrase })
      : []
  })
}
