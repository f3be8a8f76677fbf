import type { Part } from '../../../choosing/index.ts'
import { countNamed, firstOrderOf, isLength, readingOf } from '../../../requests/index.ts'
import type { JoinedClip, PlannedClip } from '../../../runs/brief.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { isOfSeveral } from '../named-clips/clips-about.ts'
import type { Wish } from '../wish.ts'
import {
  COMPILED,
  compilationIn,
  type CompilationOrdered,
  isOfOneStory,
  isTeaser,
  namesMany,
  teaserCount,
} from './compilations.ts'
import type { Joinable } from './joinable-clips.ts'
import { PER_FILM } from './listed/joining-said.ts'
import { doShowSame } from './put-together.ts'
import { joinsNamed, storyNamed } from './stories-found.ts'
import { storyNamesIn } from './stories-ordered.ts'

/** An order with what it puts together; it names some of that, or else wants the strongest stories. */
export type Together = {
  order: string
  joins: JoinedClip[]
  isNamed: boolean
  like?: Pick<PlannedClip, 'joins' | 'aspect' | 'lasting'>
  compilation?: CompilationOrdered
}

const NAMED = new RegExp(String.raw`\b${COMPILED}\b`, 'i')
/** "One line each from the goose, the teeth and the car, in one video" */
const EACH_LINE =
  /\b(?:lines?|sentences?) (?:each\b(?: (?:from|of|out of))?|(?:from|of|out of|in) (?:each|every|all)\b)/i
const ONE = /\b(?:one|an?|1|single) (?:vid(?:eo)?|clip|reel|short|film)\b|\btogether\b/i

/** What an order wants that shows the best of many stories, also where it doesn't call it so */
export function compilationMeant(
  order: string,
  plan: Wish,
  facts: Facts,
): CompilationOrdered | undefined {
  const there = thereIn(plan)
  const named = compilationIn(order)
  const ordered = (): CompilationOrdered | undefined =>
    named && firstOrderOf(order).said.acts.includes('order') ? named : undefined
  if (!there) return ordered()
  const { acts, subjects, passages } = readingOf(order, presentOf(there, facts).present)
  // "Bring the trailer back"
  if (subjects.includes('back')) return undefined
  if (named || NAMED.test(order)) return ordered()
  const unnamed = { count: 1, isFurther: false, behind: '' }
  if (EACH_LINE.test(order) && ONE.test(order)) return { kind: 'teaser', ...unnamed }
  // "The first two in one video" are no more than these.
  if (subjects.includes('join') || !passages.every(isLength)) return undefined
  // "Something short that makes people curious", "sum it all up in a minute"
  const kind = (['teaser', 'summary'] as const).find((each) => acts.includes(each))
  return kind && { kind, ...unnamed }
}

/** "The best line of each of my clips" */
const OF_CLIPS =
  /\b(?:my|the|these|those|all|our|finished|every) (?:[\p{L}\d]+ ){0,2}?(?:clips?|videos|ones|reels|shorts)\b|\b(?:from|of|per) each\b(?! (?:story|film|video))|\beach (?:of them|clip|one)\b|\b(?:of|from) (?:them|these|those)\b/iu
const ALIKE = /\blike (?:that|this|it|the (?:last|first|other|others|short|one))\b/i

/** How a finished one looks that is to have its like */
function likeThere(order: string, { results, compilations = {} }: Wish): Together['like'] {
  const at = results?.projectIds.findLastIndex((id) => compilations[id]) ?? -1
  if (at < 0 || !ALIKE.test(order)) return undefined
  const seconds = Math.round((results!.lengthsMs?.[at] ?? 0) / 1_000)
  return {
    aspect: results!.shapes[at],
    ...(seconds > 0 && { lasting: `about ${seconds} seconds` }),
  }
}

/** What no teaser shows: what a message leaves out, and the stories of clips that somebody has thrown away */
function refusedIn(order: string, plan: Wish, facts: Facts): Part[] {
  const named = firstOrderOf(order).without.flatMap(({ phrase }) => storyNamed(phrase, facts) ?? [])
  const { sets = [], made = [], successors = {} } = thereIn(plan) ?? {}
  const out = new Set(sets.flat()).difference(new Set([...made, ...Object.keys(successors)]))
  const shown = made.flatMap(facts.partsOf)
  return [...named, ...[...out].flatMap(facts.partsOf).filter((part) => !doShowSame(shown, [part]))]
}

/** "4 or 5 stories in it" */
const STORIES =
  /\b(?<least>two|three|four|five|six|\d)(?: ?(?:or|to|-|–) ?(?:three|four|five|six|\d))? (?:different )?(?:stories|moments|scenes|bits)\b/iu

/** With as many others before the last one that is named as an order counts */
function withOthersBetween(order: string, joins: JoinedClip[]): JoinedClip[] {
  const count = countNamed(STORIES.exec(order)?.groups!.least ?? '') ?? 0
  const open: JoinedClip = { title: '', parts: [], sought: count - joins.length }
  return count > joins.length ? joins.toSpliced(-1, 0, open) : joins
}

/** So long a teaser tells more than one story. */
const ROOM_MS = 40_000

/** Clips that there are, and not the film */
const THOSE =
  /\b(?:both|them|these|those|clips|ones|all (?:of )?(?:the )?(?:two|three|four|five|six|\d)|number|\d (?:and|&|\+) \d)\b/i

/**
 * A teaser shows the strongest lines: of what it names, of the clips that there are, or of the whole film. Of a best-of,
 * this tells only what the film has.
 */
export function compiledOf(
  order: string,
  compilation: CompilationOrdered,
  known: Joinable,
  plan: Wish,
  facts: Facts,
): Together | Together[] | undefined {
  const names = storyNamesIn(order.replace(EACH_LINE, ' ')).filter(({ text }) => !namesMany(text))
  const without = refusedIn(order, plan, facts)
  const own = {
    order,
    compilation,
    isNamed: names.length > 1,
    like: likeThere(order, plan),
  }
  if (!isTeaser(compilation))
    return names.length === 0 && plan.goal && !THOSE.test(order)
      ? { ...own, joins: joinsNamed(order, [], known, facts).map((each) => ({ ...each, without })) }
      : undefined
  const { length } = firstOrderOf(order)
  const [name, other] = names
  // "A minute with the animals" has room for several of them.
  const isKind = name && !other && isOfSeveral(name.text) && (length?.bestMs ?? 0) >= ROOM_MS
  if (isKind) {
    const joins = joinsNamed(order, names, known, facts)
    if (joins.length > 0) return { ...own, isNamed: true, joins }
  }
  // Of a first one, the film has a moment of its own.
  if (isOfOneStory(compilation) || (!plan.goal && name && !other)) return undefined
  if (other)
    return { ...own, joins: withOthersBetween(order, joinsNamed(order, names, known, facts)) }
  const isOfClips = OF_CLIPS.test(order) && known.singles.length > 1
  const joins: JoinedClip[] = isOfClips
    ? known.singles.map((at) => known.joins[at]!)
    : [{ title: '', parts: [], sought: teaserCount(length?.bestMs), without }]
  if (!PER_FILM.test(order) || isOfClips) return { ...own, joins }
  // "A trailer for each film" has nothing of the others.
  return facts.mediaIds.map((film): Together => {
    const others = facts.mediaIds
      .filter((mediaId) => mediaId !== film)
      .map((mediaId): Part => ({ mediaId, startMs: 0, endMs: facts.videoMs }))
    const ofFilm = joins.map((join) => ({ ...join, without: [...without, ...others] }))
    return { ...own, compilation: { ...compilation, count: 1 }, joins: ofFilm }
  })
}
