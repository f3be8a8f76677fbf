import { clipsNamedOf } from '../clips-wanted/named/clips-named.ts'
import type { Entry } from '../clips-wanted/there/planned-clips.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { isNew } from '../measures/own-looks.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import type { Wish } from '../wish.ts'
import { clausesSaid } from './clauses-said.ts'
import { COMPILED } from './compilations.ts'
import { joinableIn } from './joinable-clips.ts'
import { namesSaidIn } from './names-said.ts'
import { CLIP } from './places-together.ts'
import { entriesOf, isAmong } from './planned-entries.ts'
import { plannedTogether } from './put-together.ts'
import { isShownIn, storyNamed } from './stories-found.ts'

/** Whether a message names a new clip of a plan that stands beside the one which is put together */
export function namesBeside(plan: Wish, names: string[], facts: Facts): boolean {
  const joins = plan.clips?.flatMap((clip) => clip.joins ?? []) ?? []
  const news = plan.isDone ? [] : entriesOf(plan).filter(isNew)
  return names.some((text) => {
    const story = news.length > 0 ? storyNamed(text, facts) : undefined
    const own = story && { title: '', parts: [story] }
    return (
      own !== undefined &&
      news.some((each) => isAmong(each, [own])) &&
      !joins.some((each) => isShownIn(each, story!))
    )
  })
}

const COMPILATION = new RegExp(
  String.raw`\b(?:the|that|this|my) (?:[\p{L}-]+ )?${COMPILED}(?: (?:clip|video|one))?\b`,
  'giu',
)

/** "The second one wide", "the best-of longer": of an open plan, the only clip that is put together is "it". */
export function withJoinedMeant(text: string, plan: Wish, facts: Facts): string {
  const joined = plannedTogether(plan)
  if (joined.length !== 1) return text
  const told = text.replaceAll(COMPILATION, 'it')
  // Finished clips are counted without those that are planned.
  if (thereIn(plan)) return told
  const planned = entriesOf(plan)
  const { clips } = clipsNamedOf(plan, facts)
  return told.replaceAll(CLIP, (name) => {
    const places = placesNamed(name, clips)
    return places.length === 1 && planned[places[0]!]?.joins ? 'it' : name
  })
}

const REFUSED = new RegExp(
  String.raw`^\W*(?:(?:please|actually|ok|oh|and|but)\W+)*(?:no|not|without|drop|forget(?: about)?|skip|lose|remove|delete|scrap|leave out) (?:(?:an?|the|that|this|my) )?(?:[\p{L}-]+ )?(?:${COMPILED}|(?:joined|combined|merged|long) (?:one|clip|video))(?:\W+(?:please|pls|after all|then))*\W*$`,
  'iu',
)

/** What a plan makes once a text says no more than that nothing is to be put together; nothing where it makes only that */
export function withoutJoined(plan: Wish, text: string): Entry[] | undefined {
  const left = REFUSED.test(text) ? entriesOf(plan).filter(({ joins }) => !joins) : []
  return left.length > 0 ? left : undefined
}

/**
 * What a first plan makes once a text refuses the only clip that stands beside one that is put together: that alone.
 * Nothing where it says anything else.
 */
export function onlyJoined(plan: Wish, text: string, facts: Facts): Entry[] | undefined {
  const entries = entriesOf(plan)
  const left = entries.filter(({ joins }) => joins)
  const { names } = joinableIn(plan, facts)
  const clauses = clausesSaid(text).filter((clause) => namesSaidIn(clause, names).length > 0)
  const isRefused = clauses.length > 0 && clauses.every(({ role }) => role === 'out')
  const isOnly = left.length > 0 && entries.length - left.length === 1
  return isRefused && isOnly && !thereIn(plan) ? left : undefined
}
