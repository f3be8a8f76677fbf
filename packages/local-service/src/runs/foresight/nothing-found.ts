/*
 * Words the answer for a brief that no moment fits, and tells when a plan rests on guesses alone.
 * The reasons in nothingIn are tried from the most specific to the most general, and the first
 * that holds is returned. A topic's own passages and the films' words decide between them.
 */
import type { MessagePart } from '../../assistant/conversation/conversation-shelf.ts'
import { filled, REPLIES } from '../../assistant/replies.ts'
import { offerFor } from '../../assistant/wish/offers/likely-offers.ts'
import { doMeet, topicSearchIn } from '../../choosing/index.ts'
import type { Meanings } from '../../meaning/likely-passages.ts'
import { type Asked, type AskedTopic, topicsSought } from '../../requests/index.ts'
import { isSpokenOf } from '../asked/films-asked.ts'
import type { Brief } from '../brief.ts'
import type { Moment } from '../clips/moment.ts'
import type { RunFilm } from '../film/run-film.ts'
import { sharesFor } from '../film/told-topics.ts'
import type { Taken } from '../record/taken.ts'

const { truth } = REPLIES

/** Whether a clip that is there shows where its films say most of a topic */
function isInClip(topic: AskedTopic, taken: Taken[], { videos }: RunFilm): boolean {
  // Only the first passage is compared with the clips; where the search gives none, the topic
  // counts as not shown.
  const [said] = topicSearchIn(videos, topic).passagesBy()
  return said !== undefined && taken.some((part) => doMeet(part, said))
}

/** Why nothing answers a brief, with what somebody may have meant instead */
export type Nothing = { text: string; card?: MessagePart }

export async function nothingIn(
  brief: Brief,
  { topic, isMore }: Asked,
  film: RunFilm,
  { taken, meanings }: { taken: Taken[]; meanings: Meanings },
): Promise<Nothing> {
  // This comes before any offer: somebody who wants more of a topic learns that a clip has it
  // already.
  if (topic && isMore && isInClip(topic, taken, film))
    return { text: filled(truth.there, { topic: topic.phrase }) }
  const offer = topic && (await offerFor({ topic, brief, film }, meanings))
  if (offer) return offer
  const isUnheard = (named: AskedTopic): boolean => !isSpokenOf(named, film.videos)
  // Reached only when there is no offer to make.
  if (topic && isUnheard(topic)) return { text: filled(truth.none.topic, { topic: topic.phrase }) }
  return { text: truth.none[isMore ? 'further' : 'fitting'] }
}

/** Only what comes closest to a single topic that nobody names */
export function isOnlyGuessed(brief: Brief, asked: Asked, moments: Moment[]): boolean {
  // A second topic, or none, makes the answer false. With an empty list of moments the last
  // condition holds by itself.
  const [topic, ...others] = sharesFor(brief, asked).flatMap(topicsSought)
  return (
    topic !== undefined &&
    topic.stems.length > 0 &&
    others.length === 0 &&
    !asked.isSummary &&
    moments.every(({ meant }) => meant)
  )
}
