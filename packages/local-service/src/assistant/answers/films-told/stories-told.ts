import {
  beside,
  lengthOf,
  type Part,
  spokenSentencesOf,
  wordsWithin,
} from '../../../choosing/index.ts'
import { wordsWithTagsIn } from '../../../english/grammar.ts'
import { isSmallWord, stemOf, tellingStemsIn } from '../../../english/words.ts'
import { filmWordOf, filmWordsIn } from '../../../film-names/film-words.ts'
import { wordsNaming } from '../../../film-names/film.ts'
import type { Meanings } from '../../../meaning/likely-passages.ts'
import { type HeardVideo, wordsIn } from '../../../media/heard-video.ts'
import { clockOf, isMood, moodSaidIn, numbersIn, type Present } from '../../../requests/index.ts'
import type { Brief, ToldStory } from '../../../runs/brief.ts'
import { momentsFor } from '../../../runs/choice/moments.ts'
import { meantPassagesOf } from '../../../runs/film/meant-passages.ts'
import { filmFor } from '../../../runs/film/run-film.ts'
import { takenOf } from '../../../runs/record/taken.ts'
import { FURTHER } from '../../questions/question-words.ts'
import { filled, REPLIES } from '../../replies.ts'
import { offersOf, type Said } from '../../wish/offers/offered-parts.ts'
import { quoteOf } from './contents-told.ts'

const MOST = 5
const WORDS_OF_GIST = 14
const SHORTEST_MS = 8_000

/** "Which is the best bit?" */
const OF_ONE =
  /\b\p{L}+est (?:\p{L}+ )?(?:bit|part|moment|story|scene|one|line|thing)\b|['’]?s the \p{L}+est\b(?! \p{L}+s\b)/iu

const nounsIn = (text: string): string[] => [
  ...new Set(
    wordsWithTagsIn(text).flatMap(({ plain, is }) =>
      is('Noun') && !is('Pronoun') && !isSmallWord(plain) ? stemOf(plain) : [],
    ),
  ),
]

/** The sentence of each part that tells most of what only its story speaks of */
function gistsOf(parts: Part[], heard: HeardVideo[]): string[] {
  const sentences = heard.flatMap((video) =>
    spokenSentencesOf(wordsIn(video)).map(({ text, startMs, endMs }) => {
      const nouns = nounsIn(text.split(' ').slice(0, WORDS_OF_GIST).join(' '))
      return { text, startMs, endMs, mediaId: video.source.mediaId, nouns }
    }),
  )
  const told = Map.groupBy(
    sentences.flatMap(({ nouns }) => nouns),
    (noun) => noun,
  )
  const worthOf = (nouns: string[]): number =>
    nouns.reduce((sum, noun) => sum + Math.log(sentences.length / told.get(noun)!.length), 0)
  return parts.map(({ mediaId, startMs, endMs }) => {
    const own = sentences.filter(
      (each) => each.mediaId === mediaId && each.startMs >= startMs && each.endMs <= endMs,
    )
    const [best] = own.toSorted((one, other) => worthOf(other.nouns) - worthOf(one.nouns))
    return quoteOf((best?.text ?? '').split(' '), 0, WORDS_OF_GIST)
  })
}

/** The films that a question names, or else the likelier ones */
function filmsAskedIn(question: string, heard: HeardVideo[], likely: string[]): HeardVideo[] {
  const films = heard.map(({ source }) => source)
  const [words, stems] = [filmWordsIn(question), tellingStemsIn(question)]
  const named = heard.filter(
    ({ source }) =>
      words.includes(filmWordOf(source.mediaId)) ||
      (films.length > 1 && wordsNaming(source, films).some((stem) => stems.includes(stem))),
  )
  const latest = heard.filter(({ source }) => likely.includes(source.mediaId))
  return [named, latest].find(({ length }) => length > 0) ?? heard
}

/** Each with its place, where no button tells it */
const listed = (parts: Part[], heard: HeardVideo[]): string =>
  gistsOf(parts, heard)
    .map((quote, at) => filled(REPLIES.film.said, { time: clockOf(parts[at]!.startMs), quote }))
    .join(' ')

/** What an open plan will show, each with its number */
export function plannedTold(stories: ToldStory[], heard: HeardVideo[]): string {
  const { all, each } = REPLIES.film.planned
  if (stories.length === 1) return `${all} ${listed(stories, heard)}`
  return stories
    .map(({ title, startMs }, at) =>
      filled(each, { number: at + 1, time: clockOf(startMs), quote: title }),
    )
    .join(' ')
}

type Known = {
  /** With what the question goes on about: "what else is funny?" */
  subject: string
  /** What was told of the film before, and what clips show, or will */
  told: Part[]
  shown: Part[]
  state: Present['state']
  /** All films that there are, and those of which somebody speaks who names none */
  ids: string[]
  likely: string[]
  /** Where there are no buttons, the text tells all. */
  isOffered: boolean
}

/** "The funniest part" is a funny clip. */
function moodIn(question: string): string | undefined {
  const said = moodSaidIn(question)
  const [{ root } = { root: '' }] = wordsWithTagsIn(said ?? '')
  return isMood(root) ? root : said
}

/** What was asked, in words that leave no doubt: somebody may go on with it. */
export const askedOfStories = (question: string): string =>
  `What are the ${moodIn(question) ?? 'best'} moments in it?`

/**
 * "What's the funniest part?", "which stories are in there?", "what else?": as a plan for so many clips would
 * choose them
 */
export async function storiesTold(
  question: string,
  films: HeardVideo[],
  meanings: Meanings,
  { subject, told, shown, state, isOffered, ids, likely }: Known,
): Promise<Said> {
  const heard = filmsAskedIn(question, films, likely)
  const isNext = FURTHER.test(question)
  const several = numbersIn(question).find((number) => number > 1)
  const count = Math.min(MOST, several ?? (isNext || !OF_ONE.test(question) ? MOST : 1))
  const mood = moodIn(subject)
  // Of several, the strongest is the same, however many somebody asks for.
  const outputs = mood ? count : MOST
  const brief = {
    goal: 'CLIPS',
    request: `${outputs} clips of the ${mood ?? 'best'} parts`,
    outputs,
  } as Brief
  const film = beside(filmFor(brief, heard), isNext ? [...shown, ...told] : shown)
  const meant = await meantPassagesOf(brief, film, meanings)
  const all = momentsFor(brief, film, meant).map(takenOf)
  // What is left between others is mostly no story.
  const whole = all.filter((part) => lengthOf(part) >= SHORTEST_MS)
  const parts = (whole.length > 0 ? whole : all).slice(0, count)
  const [part] = parts
  if (!part) return { text: REPLIES.film.noFurther, offers: [], parts }
  const like = { isFurther: state === 'made', mood, films: ids }
  if (count === 1) {
    const video = heard.find(({ source }) => source.mediaId === part.mediaId)!
    const quote = quoteOf(wordsWithin(wordsIn(video), part).map(({ text }) => text))
    const text = filled(REPLIES.film.said, { time: clockOf(part.startMs), quote })
    return { text, offers: offersOf([[quote, part]], like), parts }
  }
  const gists = gistsOf(parts, heard)
  const opening = REPLIES.film[isNext ? 'further' : 'stories']
  return {
    text: isOffered ? opening : `${opening} ${listed(parts, heard)}`,
    offers: offersOf(
      parts.map((each, at) => [gists[at]!, each]),
      like,
    ),
    parts,
  }
}
