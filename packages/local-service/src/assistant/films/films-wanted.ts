import { type LikelyPassage, topicSearchIn } from '../../choosing/index.ts'
import { filmWordOf, filmWordsIn, isOfFilms } from '../../film-names/film-words.ts'
import type { KnownMeanings } from '../../meaning/known-meanings.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import type { MediaShelf } from '../../media/media-shelf.ts'
import type { Transcripts } from '../../media/transcripts.ts'
import {
  askedOf,
  type AskedTopic,
  type PlanLine,
  sharesOf,
  withPlanLines,
} from '../../requests/index.ts'
import { heardVideosOf } from '../../runs/film/heard-videos.ts'
import { LIKELY } from '../../runs/film/likeness.ts'
import type { StoredConversation } from '../conversation/conversation-shelf.ts'
import { ownVideosOf, videosIn } from '../conversation/conversation-videos.ts'
import { videosOfChange } from '../wish/finished-clips/clips-there.ts'
import { clipsWanted } from '../wish/measures/own-looks.ts'
import type { Wish } from '../wish/wish.ts'
import { filmsOf } from './films-spoken-of.ts'

type Collaborators = {
  media: MediaShelf
  transcripts: Pick<Transcripts, 'hearingOf'>
  knownMeanings?: Pick<KnownMeanings, 'passagesOf'>
}

/** The films of a conversation that somebody has listened to */
export const heardFilmsOf = (
  conversation: StoredConversation,
  { media, transcripts }: Collaborators,
): HeardVideo[] =>
  filmsOf(conversation, media).flatMap(({ mediaId }) =>
    heardVideosOf({ media: [mediaId] }, { media, transcripts }),
  )

/** A film that tells nearly as much of a topic as another one may be meant. */
const NEARLY = 0.7

/**
 * Where a topic is told: in a likelier film, unless another one clearly tells more of it, and in any where that is unsure.
 * Several clips about it may come from all that tell nearly as much.
 */
function filmsTelling(
  topic: AskedTopic,
  count: number,
  likely: string[],
  heard: HeardVideo[],
  knownMeanings: Collaborators['knownMeanings'],
): string[] {
  const said = topicSearchIn(heard, topic).passagesBy()
  const passages = said[0]?.isSaid ? said : (knownMeanings?.passagesOf(topic.phrase, heard) ?? said)
  const [best] = passages
  const near = passages.find(({ mediaId }) => likely.includes(mediaId))
  if (!best || (!best.isSaid && best.likeness < LIKELY.first)) return likely
  const isNearly = (one: LikelyPassage, other: LikelyPassage): boolean =>
    one.likeness >= NEARLY * other.likeness && (one.isSaid || !other.isSaid)
  if (!near || !isNearly(near, best)) return [best.mediaId]
  const told = passages.filter((each) => likely.includes(each.mediaId) && isNearly(each, near))
  return count > 1 ? told.map(({ mediaId }) => mediaId) : [near.mediaId]
}

/**
 * The films that a plan is made of: those that its topics name, or in which they are told. Where nothing
 * tells, it is what came last.
 */
export function filmsWanted(
  wish: Wish,
  conversation: StoredConversation,
  collaborators: Collaborators,
): string[] {
  const { media, knownMeanings } = collaborators
  // Clips outlast their films.
  const left = ownVideosOf(conversation, media)
  const ofChange = videosOfChange(wish).filter((id) => left.has(id))
  const isOfNew = clipsWanted(wish).some(({ becomes }) => becomes === 'new')
  if (ofChange.length > 0 && !isOfNew) return ofChange
  const { wanted, barred } = askedOf(wish.request)
  const out = barred.flatMap(({ stems }) => (isOfFilms(stems) ? filmWordsIn(stems.join(' ')) : []))
  const isOpen = (id: string): boolean => !out.includes(filmWordOf(id))
  const all = videosIn(conversation, media)
  const likely = all.some(isOpen) ? all.filter(isOpen) : all
  const films = filmsOf(conversation, media).map(({ mediaId }) => mediaId)
  const heard = heardFilmsOf(conversation, collaborators)
  const isHeard = likely.every((id) => heard.some(({ source }) => source.mediaId === id))
  const shares = sharesOf(wanted, wish.count ?? Infinity)
  const ofTopics = shares.flatMap(({ topics, count }) => {
    if (topics.length === 0) return likely
    return topics.flatMap((topic) => {
      const named = filmWordsIn(topic.phrase)
      if (named.length > 0) return films.filter((id) => named.includes(filmWordOf(id)))
      const isTold = films.length > 1 && isHeard && topic.stems.length > 0
      return isTold ? filmsTelling(topic, count, likely, heard, knownMeanings) : likely
    })
  })
  // Whatever is told only in a film that was to stay out comes from there all the same.
  const meant = ofTopics.length > 0 ? ofTopics : likely
  const inOrder = [...likely, ...films].filter((id) => meant.includes(id))
  return [...new Set([...inOrder, ...ofChange])]
}

/** Once a plan shows something of a film that was to stay out, that is over. */
export function withFilmsLetIn(wish: Wish, films: string[]): Wish {
  const used = new Set(films.map(filmWordOf))
  const over = askedOf(wish.request).barred.filter(
    ({ stems }) => isOfFilms(stems) && stems.every((stem) => used.has(stem)),
  )
  const lines = over.map(({ phrase }): PlanLine => ['Ending', phrase])
  return lines.length > 0 ? { ...wish, request: withPlanLines(wish.request, lines) } : wish
}
