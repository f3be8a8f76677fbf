import { filled, REPLIES } from '../../assistant/replies.ts'
import { isMentioned, wordsWithin } from '../../choosing/index.ts'
import { tellingStemsIn } from '../../english/words.ts'
import { filmWordOf, filmWordsIn } from '../../film-names/film-words.ts'
import { type HeardVideo, wordsIn } from '../../media/heard-video.ts'
import type { SpokenWord } from '../../media/speech.ts'
import { askedOf, type AskedTopic, isOfTaste, namesKind, topicNamed } from '../../requests/index.ts'
import { askedIn } from '../asked/asked-in.ts'
import { isSpokenOf } from '../asked/films-asked.ts'
import { type Brief, clipsThat } from '../brief.ts'
import type { Moment } from '../clips/moment.ts'
import { type Taken, takenOf } from '../record/taken.ts'

const { truth } = REPLIES
const LIST = new Intl.ListFormat('en')

/** An order as it was given, and what there is to see once it is carried out */
export type Outcome = {
  ordered: Brief
  /** What the latest message wants to see, in its words, and how many clips, where it says so */
  named: { wanted?: string[]; count?: number }
  moments: Moment[]
  /** What the clips show that are there */
  taken: Taken[]
  videos: HeardVideo[]
}

const partsOf = ({ topics, sequels = [], ...opening }: Moment): Taken[] =>
  [opening, ...sequels].map((part) => ({ ...takenOf(part), topics }))

const isMadeFor = (parts: Taken[], { phrase }: AskedTopic): boolean =>
  parts.some(({ topics = [] }) => topics.some((each) => each.includes(phrase)))

const wordsOf = (parts: Taken[], videos: HeardVideo[]): SpokenWord[] =>
  parts.flatMap((part) =>
    videos.flatMap((video) =>
      video.source.mediaId === part.mediaId ? wordsWithin(wordsIn(video), part) : [],
    ),
  )

/** Whether a clip has anything of a topic in it: then nobody can say that it hasn't. */
const mayShow = (parts: Taken[], topic: AskedTopic, videos: HeardVideo[]): boolean =>
  isMadeFor(parts, topic) ||
  parts.some(({ mediaId }) => topic.stems.includes(filmWordOf(mediaId))) ||
  isMentioned(wordsOf(parts, videos), topic)

/** Whether it surely shows it: all that tells the topic is said there. */
function surelyShows(parts: Taken[], topic: AskedTopic, videos: HeardVideo[]): boolean {
  const said = new Set(wordsOf(parts, videos).flatMap(({ text }) => tellingStemsIn(text)))
  return isMadeFor(parts, topic) || topic.stems.every((stem) => said.has(stem))
}

/** "The ferry film" names where to look, and nothing that is said there. */
const namesFilm = (phrase: string): boolean =>
  filmWordsIn(phrase).length > 0 || /\b(?:films?|videos?)\b/i.test(phrase)

/** All that somebody wants to see; what only a message names counts where the films speak of it. */
function topicsOf({ ordered, named, videos }: Outcome): AskedTopic[] {
  // One clip about two things is to show both.
  const { wanted } = askedIn(videos, { ...ordered, outputs: Infinity })
  const known = askedOf(ordered.request).wanted.map(({ phrase }) => phrase)
  const others = (named.wanted ?? [])
    .filter((words) => !known.some((each) => each.includes(words) || words.includes(each)))
    .map(topicNamed)
    .filter((topic) => isSpokenOf(topic, videos))
  return [...wanted.map((topic) => topic.subject ?? topic), ...others].filter(
    ({ stems, phrase }) =>
      stems.length > 0 && !isOfTaste(phrase) && !namesKind(phrase) && !namesFilm(phrase),
  )
}

/** Fewer clips than somebody has named, because some tell of several things, or there are no others */
function fewerTold({ ordered, named, moments, videos }: Outcome, topics: AskedTopic[]): string[] {
  const asked = Math.min(ordered.outputs, named.count ?? Infinity)
  const count = moments.length
  if (count >= asked || ordered.isCountOpen) return []
  const clips = moments.map(partsOf)
  const isOnlyIn = (parts: Taken[], topic: AskedTopic): boolean =>
    clips.every((each) => surelyShows(each, topic, videos) === (each === parts))
  const joined = clips
    .map((parts) => topics.filter((topic) => isOnlyIn(parts, topic)))
    .find(({ length }) => length > 1)
  if (!joined) return [filled(truth.fewer, { count, asked })]
  return [filled(truth.together, { topic: LIST.format(joined.map(({ phrase }) => phrase)) })]
}

/**
 * What of an order its plan doesn't have, with what to do. However it was looked for, nothing is said to be
 * missing that somebody can see there.
 */
export function missingTold(outcome: Outcome): string[] {
  const { ordered, named, moments, taken, videos } = outcome
  if (ordered.goal === 'EDIT' || askedOf(ordered.request).isSummary) return []
  const gone = clipsThat(ordered, 'replaced')
  const staying = taken.filter(({ projectId }) => projectId && !gone.includes(projectId))
  const clipsThere = [...Map.groupBy(staying, ({ projectId }) => projectId).values()]
  const isOfNew = moments.some(({ isKept }) => !isKept)
  const topics = topicsOf(outcome)
  const missing = topics.flatMap((topic) => {
    if (mayShow(moments.flatMap(partsOf), topic, videos)) return []
    const isNamed = named.wanted?.some((words) => words.includes(topic.phrase))
    // What was wanted before is told with what comes for it.
    if (!isNamed && (!isOfNew || mayShow(staying, topic, videos))) return []
    const isThere = clipsThere.some((parts) => surelyShows(parts, topic, videos))
    return filled(isThere ? truth.there : truth.missing, { topic: topic.phrase })
  })
  return missing.length > 0 ? missing : fewerTold(outcome, topics)
}
