import type { Meanings } from '../../../meaning/likely-passages.ts'
import { askedOf, type AskedTopic } from '../../../requests/index.ts'
import type { Brief } from '../../../runs/brief.ts'
import { clipsOfMeant } from '../../../runs/clips/meant-clips.ts'
import type { RunFilm } from '../../../runs/film/run-film.ts'
import type { MessagePart } from '../../conversation/conversation-shelf.ts'
import { filled, REPLIES } from '../../replies.ts'
import { offerOf } from './offered-parts.ts'

/** A topic that nobody names in videos that were heard, and what may be shown of them */
type Unheard = { topic: AskedTopic; brief: Brief; film: RunFilm }

const MOST_OFFERS = 3

/** Nobody can tell for sure what is meant: the person chooses among the likeliest passages. */
export async function offerFor(
  { topic, brief, film }: Unheard,
  meanings: Meanings,
): Promise<{ text: string; card: MessagePart } | undefined> {
  const [passages = []] = await meanings.passagesAbout([topic], film.videos)
  const likely = passages.map((passage) => ({ ...passage, topic: topic.phrase }))
  const { length } = askedOf(brief.request)
  const clips = clipsOfMeant(film, likely, { topic, count: MOST_OFFERS, length })
  const options = clips.map((clip) => offerOf(`“${clip.meant?.quote ?? clip.title}”`, clip))
  if (options.length === 0) return undefined
  const { meant, none } = REPLIES.truth.offers
  const text = filled(meant, { topic: topic.phrase })
  return { text, card: { type: 'choices', options: [...options, { label: none, reply: none }] } }
}
