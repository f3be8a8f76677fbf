import { filmWordOf, filmWordsIn } from '../../film-names/film-words.ts'
import { messageLineOf, namesClip, type Reading, readingOf } from '../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { placesAbout, withNames } from '../message/named-clips.ts'
import { presentOf } from '../message/present.ts'
import { formOf, wantsOthers, type Wish } from '../wish.ts'
import { withFilmsBefore } from './clips-meant.ts'

/** What is wanted of each film that came into a chat, or of several together: what was spoken of last comes first. */
const wishesIn = (wish?: Wish): Wish[] => (wish ? [wish, ...wishesIn(wish.before)] : [])

const isMade = (wish: Wish): boolean =>
  wish.isDone === true && wish.made !== undefined && formOf(wish) === 'clips'

const without = (wish: Wish, gone: Wish): Wish | undefined =>
  wish === gone ? wish.before : { ...wish, before: wish.before && without(wish.before, gone) }

/** With what somebody speaks of now before all others */
const speakingOf = (wish: Wish, meant: Wish): Wish => ({
  ...meant,
  before: without(wish, meant),
  order: wish.order,
})

const FILM = '(?:videos?|episodes?|films?|recordings?)'
const agedBy = (words: string): RegExp =>
  new RegExp(String.raw`(?<!\S)(?:(?:of|from) )?(?:the )?(?:${words})(?:['’]s)?(?!\S)`, 'i')
/** "Last week's", "of the previous episode" */
const EARLIER = agedBy(`last (?:week|month|time)|yesterday|(?:old|older|earlier|previous) ${FILM}`)
const LATEST = agedBy(`this week|today|(?:new|newest|latest|current) ${FILM}`)
/** Of clips that were made anew, these are the first versions. */
const OLD = agedBy('(?:old|older|earlier|previous)')

/** Clips by the age of their film, with what else is said of them */
function ofAge(text: string, made: Wish[], { films }: Facts): Spoken | undefined {
  const ageOf = ({ media = [] }: Wish): number =>
    Math.max(...media.map((id) => films.findIndex(({ mediaId }) => mediaId === id)))
  const [newest, earlier] = made.toSorted((one, other) => ageOf(other) - ageOf(one))
  const ages = [
    EARLIER,
    LATEST,
    ...(Object.keys(made[0]!.successors ?? {}).length > 0 ? [] : [OLD]),
  ]
  const age = ages.find((words) => words.test(text))
  const wish = age === LATEST ? newest : earlier
  const withoutAge = (words: string): string => (/^(?:of|from) /i.test(words) ? '' : 'the')
  return age && wish && { wish, text: text.replace(age, withoutAge) }
}

/** The words of a message that name clips which are there, and no further ones */
function clipNamesIn({ acts, passages }: Reading): string[] {
  if (wantsOthers({ acts })) return []
  const isNamed = passages.filter((each) => namesClip(each) || each.mark === 'unwanted')
  const named = isNamed.length > 0 || acts.includes('order') ? isNamed : passages
  return named.map(({ text }) => text)
}

type Spoken = { wish: Wish; text: string }

/** The same where a clip is open */
export function withSetOf(wish: Wish, projectId: string): Wish {
  const meant = wishesIn(wish).find(({ results }) => results?.projectIds.includes(projectId))
  return meant && meant !== wish && isMade(meant) ? speakingOf(wish, meant) : wish
}

/**
 * A chat as whoever writes a message sees it: where that speaks of an earlier film, or of clips that were made of
 * one, these are meant from then on. Clips of several films may be called alike: then they count together, and it
 * is asked which are meant. It is the same chat where a message speaks of what was spoken of before.
 */
export function setSpokenOf(wish: Wish, text: string, facts: Facts): Spoken {
  const same = { wish, text }
  const all = wishesIn(wish)
  const made = all.filter(isMade)
  const [present] = made
  if (!present || all.length < 2) return same
  const words = filmWordsIn(text)
  if (words.length > 0) {
    const isOf = ({ media = [] }: Wish): boolean =>
      words.every((word) => media.some((id) => filmWordOf(id) === word))
    const meant = all.find(isOf)
    return meant && meant !== wish && !isOf(wish) ? { wish: speakingOf(wish, meant), text } : same
  }
  if (made.length < 2 && present === wish) return same
  const aged = ofAge(text, made, facts)
  if (aged) return aged.wish === wish ? aged : { ...aged, wish: speakingOf(wish, aged.wish) }
  const names = clipNamesIn(readingOf(messageLineOf(text), presentOf(present, facts).present))
  const isNamed = ({ results }: Wish): boolean =>
    names.some((name) => placesAbout(name, withNames(results!, facts)).length > 0)
  const [meant, other] = made.filter(isNamed)
  if (!meant || meant === wish) return same
  if (!other) return { wish: speakingOf(wish, meant), text }
  return { wish: withFilmsBefore(present === wish ? wish : speakingOf(wish, present), facts), text }
}
