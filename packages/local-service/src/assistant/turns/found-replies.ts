import type { Film } from '../../film-names/film.ts'
import { withFilmNames } from '../../film-names/films-told.ts'
import { hasUnknownWord } from '../../film-names/misspelt-words.ts'
import { type Jobs, orNothing } from '../../jobs.ts'
import type { KnownMeanings } from '../../meaning/known-meanings.ts'
import type { Meanings, Nearness } from '../../meaning/likely-passages.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import type { MediaShelf } from '../../media/media-shelf.ts'
import type { Transcripts } from '../../media/transcripts.ts'
import { heardVideosOf } from '../../runs/film/heard-videos.ts'
import type { Foreseen } from '../../runs/foresight/fitted-plan.ts'
import type { Foresight } from '../../runs/foresight/foresight.ts'
import type { Answerer } from '../answers/answers.ts'
import { answeredByMeaning, type Hear } from '../answers/films-told/film-questions.ts'
import type { Planned, Reply } from '../answers/reply.ts'
import type { MessagePart, StoredConversation } from '../conversation/conversation-shelf.ts'
import { latestTextIn, withoutProject } from '../conversation/latest-text.ts'
import type { FilmHearing } from '../films/film-hearing.ts'
import { filmsOf, inFilmWords, knownFilmsOf } from '../films/films-spoken-of.ts'
import { REPLIES } from '../replies.ts'
import { presentsBefore } from '../wish/conversation-wish.ts'
import type { Facts } from '../wish/facts.ts'
import { readAhead } from './read-ahead.ts'
import { withTitlesKept } from './titles-kept.ts'

type Collaborators = {
  media: MediaShelf
  answerOf: Answerer
  factsOf: (conversation: StoredConversation) => Facts
  meanings: Meanings & Pick<Nearness, 'readAhead'>
  knownMeanings: Pick<KnownMeanings, 'complete'>
  transcripts: Pick<Transcripts, 'hearingOf'>
  films: FilmHearing
  foresee: Foresight
  jobs: Jobs
}

export type FoundReply = Reply & {
  /** It plans clips of films that nobody has heard yet: these. */
  unheard?: string[]
}

/** Finds the answer to the latest message of a conversation. */
export type ReplyFinder = (
  conversation: StoredConversation,
  language: string,
) => Promise<FoundReply>

type TextPart = Extract<MessagePart, { type: 'text' }>

/** An answer as its message holds it: whoever writes something is always told something. */
export function partsOf(reply: FoundReply): [TextPart, ...MessagePart[]] {
  const { text, card, ways, ofFilm, toldParts } = reply
  const buttons = ways && { type: 'choices' as const, options: ways }
  const said = text.trim() || card ? text : REPLIES.asides.unclear
  return [
    { type: 'text', text: said, ofFilm, toldParts },
    ...[card, buttons].flatMap((each) => each ?? []),
  ]
}

const LONGEST_HEARING_SECONDS = 15

/** Finds the answer to the latest message of a conversation, with all that its films tell. */
export function createReplyFinder(collaborators: Collaborators): ReplyFinder {
  const { media, answerOf, factsOf, transcripts, jobs } = collaborators
  const { meanings, knownMeanings, foresee, films } = collaborators

  const isUnheard = (source: StoredMedia): boolean => transcripts.hearingOf(source) === undefined

  const wordsHeardIn = (sources: StoredMedia[]): string[] =>
    sources.flatMap((source) => {
      const hearing = transcripts.hearingOf(source)
      return hearing?.kind === 'heard' ? hearing.words.map(({ text }) => text) : []
    })

  /** What isn't heard while somebody waits is heard for their next question. */
  const hear: Hear = async (mediaIds) => {
    // Nobody waits for an upload.
    if (!films.areUploaded(mediaIds)) return undefined
    const isLong = jobs.pause(LONGEST_HEARING_SECONDS).then(() => undefined)
    return Promise.race([films.hear(mediaIds), isLong])
  }

  /** Nothing while nobody has listened to the videos, and takes longer than somebody waits. */
  const foreseenOf = async (
    conversation: StoredConversation,
    { brief, named }: Planned,
  ): Promise<Foreseen | undefined> => {
    const known = heardVideosOf(brief, { media, transcripts })
    const isOfParts = brief.goal !== 'EDIT'
    const videos = known.length === 0 && isOfParts ? await hear(brief.media) : known
    if (!videos?.length) return undefined
    const { userId, conversationId, messages } = conversation
    const films = filmsOf(conversation, media).map(({ mediaId }) => mediaId)
    const plan = await foresee({ userId, conversationId, brief, films }, videos, named)
    return { ...plan, brief: { ...withTitlesKept(plan.brief, messages), isForeseen: true } }
  }

  /** The first answer will do where nothing can be looked up. */
  const lookedUp = <Found>(looking: Promise<Found>): Promise<Found | undefined> =>
    orNothing(jobs, 'Looking for what is meant', looking)

  return async (conversation, language) => {
    const films = filmsOf(conversation, media)
    // Which of several films tells of something is known once all of them are heard.
    const sources = films.map(({ mediaId }) => media.get(mediaId)!)
    const unheard = sources.filter(isUnheard)
    // So is what a word means that nobody knows.
    const isUnclear = films.length > 1 || hasUnknownWord(latestTextIn(conversation.messages))
    if (isUnclear && unheard.length > 0) await lookedUp(hear(unheard.map(({ mediaId }) => mediaId)))
    // It is asked for after the first look at the message, and takes as long as that.
    const heard = films.flatMap(({ mediaId }) =>
      heardVideosOf({ media: [mediaId] }, { media, transcripts }),
    )
    jobs.run('Reading what is said', () => meanings.readAhead(heard))
    const known = knownFilmsOf(conversation, { media, transcripts })
    const read = inFilmWords(conversation, known, () => wordsHeardIn(sources))
    const text = withoutProject(latestTextIn(read.messages))
    await readAhead(text, () => presentsBefore(read.messages, factsOf(read)))
    let answered = answerOf(read, language)
    // "The personal one" may be told by its meaning alone.
    while (await knownMeanings.complete()) answered = answerOf(read, language)
    const { planned } = answered
    const foreseen = planned && (await lookedUp(foreseenOf(conversation, planned)))
    if (foreseen) answered = answerOf(read, language, foreseen)
    const { open } = answered
    const told = open && (await lookedUp(answeredByMeaning(open, meanings, hear)))
    const isBlind = planned && !foreseen && planned.brief.goal !== 'EDIT'
    return {
      ...inFilmNames(told ?? answered, films),
      titles: answered.titles,
      // So may somebody whose message was taken for a question about a film.
      isOfClips: answered.isOfClips || told?.ofFilm !== undefined,
      unheard: isBlind ? planned.brief.media : undefined,
    }
  }
}

/** An answer as it is shown. */
const inFilmNames = ({ text, words, card, ...reply }: Reply, films: Film[]): Reply => ({
  ...reply,
  text: withFilmNames(text, films),
  words: words && { ...words, told: words.told.map((each) => withFilmNames(each, films)) },
  card: card?.type === 'brief' ? { ...card, summary: withFilmNames(card.summary, films) } : card,
})
