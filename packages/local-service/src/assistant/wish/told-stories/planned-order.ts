import { isLength, type MarkedPassage, messageLineOf, readingOf } from '../../../requests/index.ts'
import type { ToldStory } from '../../../runs/brief.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { isNew } from '../measures/own-looks.ts'
import { changedWish } from '../message/changed-wish.ts'
import { namesPlace, placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Wish } from '../wish.ts'

const AT_END = /\b(?:last|end|bottom)\b/i
const isOfOrder = (each: MarkedPassage): boolean =>
  /^(?:wanted|results|kept|some)$/.test(each.mark) && !isLength(each)

const inFilm = (stories: ToldStory[], mediaIds: string[]): number[] =>
  [...stories.keys()].toSorted((left, right) => {
    const [one, other] = [stories[left]!, stories[right]!]
    const films = mediaIds.indexOf(one.mediaId) - mediaIds.indexOf(other.mediaId)
    return films || one.startMs - other.startMs
  })

/**
 * An open plan once a message wants its new clips in another order: as it names them, or else as they
 * come in the film.
 */
export function planInOrder(plan: Wish, message: string, facts: Facts): Wish | undefined {
  const { shows = [], clips, media = [] } = plan
  if (plan.isDone || plan.open || shows.length < 2) return undefined
  const said = readingOf(messageLineOf(message), presentOf(plan, facts).present)
  const { text, passages, subjects, acts, looks } = said
  const isOther = (looks.aspect ?? looks.length ?? looks.level) || !passages.every(isOfOrder)
  if (!subjects.includes('sequence') || acts.includes('ask') || isOther) return undefined
  const names = {
    titles: shows.map(({ title }) => title),
    topics: shows.map(({ topics = [] }) => topics.join()),
    said: () => shows.map(facts.saidWithin),
  }
  const called = passages
    .filter((each) => tellingIn(each.text).length > 0 || namesPlace(each.text))
    .map((each) => placesNamed(each.text, names))
  // "First the sheep, then the fog", where none of these is planned
  if (called.length > 0 && called.every(({ length }) => length === 0)) return undefined
  const isSure = called.every(({ length }) => length === 1)
  const named = isSure ? [...new Set(called.flat())] : []
  const others = [...shows.keys()].filter((at) => !named.includes(at))
  const isLast = named.length === 1 && AT_END.test(text)
  const wanted = isLast ? [...others, ...named] : [...named, ...others]
  const order = named.length > 0 ? wanted : inFilm(shows, media)
  const isSame = order.every((place, at) => place === at)
  const looksOfNew = clips?.filter(isNew) ?? []
  const read = { ...said, passages: [], subjects: [], ...(isSame && { isAgain: true as const }) }
  const latest = changedWish(plan, message, facts, read).latest!
  const settled = { ...latest, doubted: [], inDoubt: undefined }
  if (isSame) return { ...plan, latest: { ...settled, acts: [], isChange: false } }
  return {
    ...plan,
    shows: order.map((at) => shows[at]!),
    clips: clips && [
      ...clips.filter((clip) => !isNew(clip)),
      ...(looksOfNew.length > 0
        ? order.map((at) => looksOfNew[at] ?? { becomes: 'new' as const })
        : []),
    ],
    latest: { ...settled, isChange: true },
    last: { ...plan, last: undefined },
  }
}
