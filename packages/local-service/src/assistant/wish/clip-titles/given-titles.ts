import { type GivenName, messageLineOf, namesGivenIn, readingOf } from '../../../requests/index.ts'
import { clipsThat } from '../../../runs/brief.ts'
import { PROJECT_HEADER } from '../../conversation/latest-text.ts'
import { newestOf } from '../clips-spoken-of/present.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { withNames } from '../named-clips/clip-names.ts'
import { placesCalled } from '../named-clips/clips-about.ts'
import { placesMentioned } from '../named-clips/clips-mentioned.ts'
import { namesPlace, placesNamed } from '../named-clips/named-clips.ts'
import { newIn } from '../open-plan/open-plan.ts'
import { presentIn } from '../order-wish.ts'
import { changesPlan, type Wish } from '../wish.ts'
import type { Titled } from './titled.ts'

const NOTHING: Titled = { titles: [], ofUnknown: [], ofPlanned: [], isOnly: true }

/** "The second one needs a better title", and nothing else */
function wantsTitle(text: string, there: Wish, facts: Facts): boolean {
  const { acts, subjects } = readingOf(text, presentIn(there, facts))
  const isOfTitle = /\b(?:re)?(?:title|name)\b/i.test(text)
  return isOfTitle && [...acts, ...subjects].join() === 'tool,title'
}

const POINTING = /^(?:it|this|that)\b/i

/** The finished clip that is called something: by its name, or the one that was spoken of last */
function clipCalled(clip: string, before: string, there: Wish, facts: Facts): string | undefined {
  const { projectIds } = there.results!
  const clips = { ...withNames(there.results!, facts), spokenOf: there.spokenOf }
  const pointedAt = (): number[] => {
    const near = [placesMentioned(before, clips)?.slice(-1), there.spokenOf, newestOf(there)]
    return near.find((places) => places?.length === 1) ?? []
  }
  const called = POINTING.test(clip)
    ? pointedAt()
    : ([placesNamed(clip, clips), placesCalled(clip, clips)].find(({ length }) => length === 1) ??
      [])
  const places = projectIds.length === 1 && !namesPlace(clip) ? [0] : called
  return places.length === 1 ? projectIds[places[0]!] : undefined
}

/** Whether a name is given to a clip that the same message orders */
function isOfNew({ clip }: GivenName, next: Wish | undefined, there: Wish | undefined): boolean {
  if (!there) return true
  if (!next || next.isDone) return false
  const isOther = newIn(next) > 0 || !next.clips
  return (
    isOther && (POINTING.test(clip) || namesPlace(clip)) && clipsThat(next, 'changed').length === 0
  )
}

/** The clip that a message changes, where that is a single one: "it" is that. */
const changedIn = (next?: Wish): string[] =>
  next && !next.isDone && newIn(next) === 0 ? [...new Set(clipsThat(next, 'changed'))] : []

/**
 * What a message makes of clips once the titles that it gives them are taken out of it: whatever else reads it never
 * sees these words. Nothing where it gives none.
 */
export function withTitlesGiven(
  earlier: Wish,
  written: string,
  facts: Facts,
  wishAfter: (text: string) => Wish,
): Wish | undefined {
  const back = earlier.options?.find(({ reply }) => reply === written)?.titles
  if (back) return { ...earlier, titled: { ...NOTHING, titles: back, isBack: true } }
  // A clip that is open gets its name with its headline.
  if (PROJECT_HEADER.test(written)) return undefined
  const text = messageLineOf(written)
  const { given, rest } = namesGivenIn(text)
  const there = thereIn(earlier.baseProject ? (earlier.beside ?? earlier) : earlier)
  if (given.length === 0)
    return there && wantsTitle(text, there, facts)
      ? { ...earlier, titled: { ...NOTHING, isAsking: true } }
      : undefined
  const { acts, passages } = readingOf(rest, presentIn(earlier, facts))
  const isOnly =
    !/\p{L}/u.test(rest) ||
    (passages.length === 0 &&
      !changesPlan(acts) &&
      !acts.some((act) => /^(?:tool|ask|price|place|state)$/.test(act)))
  const next = isOnly ? undefined : wishAfter(rest)
  const titled: Titled = { titles: [], ofUnknown: [], ofPlanned: [], isOnly }
  for (const each of given) {
    const [changed, other] = POINTING.test(each.clip) ? changedIn(next) : []
    const own = other ? undefined : changed
    if (!own && isOfNew(each, next, there)) {
      titled.ofPlanned.push(each)
      continue
    }
    const projectId = own ?? clipCalled(each.clip, rest, there!, facts)
    if (projectId) titled.titles.push({ projectId, title: each.name, isNamed: true })
    else titled.ofUnknown.push(each.name)
  }
  const places = titled.titles.map(
    ({ projectId }) => there?.results?.projectIds.indexOf(projectId) ?? -1,
  )
  const spokenOf = places.length > 0 && !places.includes(-1) ? places : earlier.spokenOf
  return { ...(next ?? { ...earlier, spokenOf }), titled }
}
