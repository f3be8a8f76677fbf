import type { Meanings } from '../meaning/likely-passages.ts'
import { askedOf } from '../requests/index.ts'
import { clipsOfMeant, isSpokenOf } from '../runs/meant-passages.ts'
import { answeredByMeaning, type Hear } from './film-questions.ts'
import { offerOf } from './offered-parts.ts'
import { REPLIES } from './replies.ts'
import type { OpenQuestions, Reply, Unheard } from './reply.ts'

const MOST_OFFERS = 3

/** Nobody can tell for sure what is meant: the person chooses among the likeliest passages. */
export async function offerFor(
  unheard: Unheard | OpenQuestions,
  meanings: Meanings,
  hear?: Hear,
): Promise<Reply | undefined> {
  if ('questions' in unheard) return answeredByMeaning(unheard, meanings, hear)
  const { topic, brief, film } = unheard
  const [passages = []] = await meanings.passagesAbout([topic], film.videos)
  const likely = passages.map((passage) => ({ ...passage, topic: topic.phrase }))
  const { length } = askedOf(brief.request)
  const clips = clipsOfMeant(film, likely, { topic, count: MOST_OFFERS, length })
  const options = clips.map((clip) => offerOf(`“${clip.meant?.quote ?? clip.title}”`, clip))
  if (options.length === 0) return undefined
  const { meant, further, none } = REPLIES.truth.offers
  const text = (isSpokenOf(topic, film.videos) ? further : meant).replace(
    '{topic}',
    () => topic.phrase,
  )
  return { text, card: { type: 'choices', options: [...options, { label: none, reply: none }] } }
}
