import { firstOrderOf, likeOf } from '../../../requests/index.ts'
import { isMade, type JoinedClip } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { compilationMeant, compiledOf, type Together } from './compilations-ordered.ts'
import { compilationIn, type CompilationOrdered, isTeaser } from './compilations.ts'
import type { Joinable } from './joinable-clips.ts'
import { strongestCounted } from './listed/names-listed.ts'
import { CLIP } from './places-together.ts'
import { plannedTogether } from './put-together.ts'
import { eachOnce, joinNamed, joinsNamed, unknownStory } from './stories-found.ts'
import {
  storiesAddedIn,
  storiesAlsoIn,
  type StoryName,
  storyNamesIn,
  wantsStoriesTogether,
} from './stories-ordered.ts'

const isSought = ({ sought }: JoinedClip): boolean => sought !== undefined

/** The clip into which stories are to come: one that a text names, the one that is planned of several, or the only one */
function clipMeant(names: string[], known: Joinable, plan: Wish, facts: Facts): JoinedClip[] {
  const [joined] = plannedTogether(plan)
  if (joined) return joined.joins!
  const [own] = names.flatMap((text) => joinNamed({ text, start: 0 }, known, facts) ?? [])
  if (own && !isSought(own)) return [own]
  return known.joins.length > 1 ? [] : known.joins
}

/** "Add the locks bit to the october clip": a clip that shows all of this */
function addedTo(order: string, known: Joinable, plan: Wish, facts: Facts): Together | undefined {
  const [joined] = plannedTogether(plan)
  const isOnly = joined && plan.clips!.filter(isMade).length === 1
  const added = storiesAddedIn(order)
  const names = added?.names ?? (isOnly ? storiesAlsoIn(order) : [])
  if (names.length === 0) return undefined
  const into = clipMeant(added ? [added.target, added.before] : [], known, plan, facts)
  const stories = names.flatMap((name) => joinNamed(name, known, facts) ?? [])
  // What lies in the story of that clip is a sentence of it.
  const isOfOthers = stories.length === names.length && !stories.some((each) => into.includes(each))
  if (into.length === 0 || !isOfOthers || !stories.some(isSought)) return undefined
  const joins = eachOnce(added?.isFirst ? [...stories, ...into] : [...into, ...stories])
  return { order, joins, isNamed: true, like: joined }
}

/** "Both together", "merge them with the snow story", but not "all the funny bits" */
const THEM =
  /\b(?:both|them|these|those|everything|all (?:of )?(?:them|these|those|two|three|four|five|\d)|all(?= together| in(?:to)? one))\b(?!\s*[:(])/i
const IT = /\b(?:it|that)\b(?! (?:is|was|can|should|has)\b)/i

/** The clips to which a text only points */
function pointedIn(order: string, { joins, usual }: Joinable, plan: Wish): JoinedClip[] {
  const spokenOf = plan.spokenOf?.length === 1 ? plan.spokenOf : usual
  const places = THEM.test(order) ? usual : IT.test(order) && spokenOf.length === 1 ? spokenOf : []
  return places.flatMap((at) => joins[at] ?? [])
}

/** What a text names, also the clips that there are: "the dog clip and the bottle story" */
function namesIn(order: string, plan: Wish): StoryName[] {
  const stories = storyNamesIn(order)
  const clips = plan.goal ? [...order.matchAll(CLIP)] : []
  const isApart = ({ 0: text, index }: RegExpExecArray): boolean =>
    stories.every(
      (each) => each.start >= index + text.length || each.start + each.text.length <= index,
    )
  const called = clips.filter(isApart).map(({ 0: text, index }) => ({ text, start: index }))
  return [...stories, ...called].toSorted((one, other) => one.start - other.start)
}

/** "One video of the best moments" */
const STRONGEST: CompilationOrdered = { kind: 'bestOf', count: 1, isFurther: false, behind: '' }

/** "One long clip out of the 3 best stories" */
export function strongestIn(order: string): Together | undefined {
  const count = strongestCounted(order)
  const joins: JoinedClip[] = [{ title: '', parts: [], sought: count }]
  return count ? { order, joins, isNamed: false, compilation: STRONGEST } : undefined
}

/** What an order puts together of stories that no clip shows yet; nothing where it wants something else */
export function togetherIn(
  order: string,
  known: Joinable,
  plan: Wish,
  facts: Facts,
): Together | undefined {
  const added = plan.goal && addedTo(order, known, plan, facts)
  if (added) return added
  const compilation = compilationMeant(order, plan, facts)
  const compiled = compilation && compiledOf(order, compilation, known, plan, facts)
  if (compiled || (compilation && isTeaser(compilation))) return compiled
  if (!wantsStoriesTogether(order)) return undefined
  // "The best of the bee lady" is whatever she tells.
  const { about, form } = firstOrderOf(order)
  const names = about.length === 0 ? [] : namesIn(order, plan)
  const pointed = plan.goal ? pointedIn(order, known, plan) : []
  if (names.length === 0 && (form !== 'summary' || pointed.length > 0)) return undefined
  const stories =
    pointed.length > 0
      ? names.map((name) => joinNamed(name, known, facts) ?? unknownStory(name))
      : joinsNamed(order, names, known, facts)
  const joins = eachOnce([...pointed, ...stories])
  // Beside clips that are there, a name that no story tells may be that of one of these.
  const isUnknown = ({ title, parts }: JoinedClip): boolean =>
    title !== '' && parts.length === 0 && !likeOf(title)
  if (plan.goal && joins.some(isUnknown)) return undefined
  return joins.some(isSought)
    ? {
        order,
        joins,
        isNamed: names.length > 0,
        compilation:
          compilationIn(order) ?? (names.length === 0 && !plan.goal ? STRONGEST : undefined),
      }
    : undefined
}
