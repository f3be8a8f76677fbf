import { wordsWithin } from '../choosing/index.ts'
import { wordsWithTagsIn } from '../english/grammar.ts'
import type { Meanings } from '../meaning/likely-passages.ts'
import { type HeardVideo, wordsIn } from '../media/heard-video.ts'
import { clockOf, isMood, moodSaidIn, numbersIn } from '../requests/index.ts'
import type { Brief } from '../runs/brief.ts'
import { meantPassagesOf } from '../runs/meant-passages.ts'
import { momentsFor } from '../runs/moments.ts'
import { filmFor } from '../runs/run-film.ts'
import { MOST_WORDS, quoteOf } from './contents-told.ts'
import { offersOf, type Said } from './offered-parts.ts'
import { filled, REPLIES } from './replies.ts'

const MOST = 5

/** "What's the funniest part?", "which three would you take?": as a plan for so many clips would choose them */
export async function strongestTold(
  question: string,
  heard: HeardVideo[],
  meanings: Meanings,
): Promise<Said> {
  const outputs = Math.min(MOST, numbersIn(question)[0] ?? 1)
  const said = moodSaidIn(question)
  // "The funniest part" is a funny clip.
  const [{ root } = { root: '' }] = wordsWithTagsIn(said ?? '')
  const mood = isMood(root) ? root : said
  const brief = {
    goal: 'CLIPS',
    request: `${outputs} clips of the ${mood ?? 'best'} parts`,
    outputs,
  } as Brief
  const film = filmFor(brief, heard)
  const moments = momentsFor(brief, film, await meantPassagesOf(brief, film, meanings))
  const texts = moments.map(({ source, ...part }) => {
    const video = heard.find((each) => each.source === source)!
    const words = wordsWithin(wordsIn(video), part).map(({ text }) => text)
    const quote = quoteOf(words, 0, Math.round(MOST_WORDS / moments.length))
    return filled(REPLIES.film.said, { time: clockOf(part.startMs), quote })
  })
  const quoted = moments.map((each): [string, typeof each] => [each.title, each])
  return { text: texts.join(' '), offers: offersOf(quoted, { mood }) }
}
