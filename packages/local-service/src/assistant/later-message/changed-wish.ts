import {
  type Act,
  type Present,
  type Reading,
  readingOf,
  withPlanLines,
} from '../../requests/index.ts'
import { countOfAll } from '../count-of-all.ts'
import { linksIn } from '../links.ts'
import { changesPlan, type Facts, goalOf, isOfTools, type Latest, type Wish } from '../wish.ts'
import { planChangeOf } from './plan-change.ts'
import { presentOf } from './present.ts'

/** "Another headline", "the subtitles have a typo" */
const OF_WORDS =
  /\b(?:another|other|new|different|better|change|rewrite|wrong|dull)\b[^.!?]*\b(?:headlines?|headings?|titles?)\b|\b(?:typos?|misspel\p{L}*|spelling)\b/iu

/** What a message does, where what there is leaves no doubt about it. */
function actsIn({ acts, looks, passages, text }: Reading, { state, form }: Present): Act[] {
  const isOfLook = [looks.aspect, looks.level, looks.family, looks.color].some(Boolean)
  // "Yes, but square"
  if (acts.includes('go') && isOfLook) return [...acts, 'change']
  if (state !== 'made') return acts
  // Of a whole video, a new run can leave something out.
  const isCut = form === 'edit' && passages.some(({ mark }) => mark === 'leftOut')
  if (acts.includes('tool') && isCut) return ['change']
  const isCounted = passages.some(({ mark }) => mark === 'count' || mark === 'further')
  return !isCounted && OF_WORDS.test(text) ? ['tool'] : acts
}

/** A plan, or what was made of it, after a further message. */
export function changedWish(earlier: Wish, message: string, facts: Facts): Wish {
  const plan = presentOf(earlier, facts)
  const read = readingOf(message, plan.present)
  const said = { ...read, acts: actsIn(read, plan.present) }
  const { text } = said
  const change = planChangeOf(said, earlier.request, plan)
  const { form, lines, count, results, doubted, unclear } = change
  const latest: Latest = { text, acts: said.acts, said, results, doubted }
  if (!changesPlan(said.acts) || isOfTools(latest, earlier.isDone === true))
    return { ...earlier, latest }
  const { level, family, color, wantsColor, aspect } = said.looks
  return {
    ...earlier,
    latest,
    request: withPlanLines(earlier.request, lines),
    goal: form ? goalOf(form) : earlier.goal,
    count: countOfAll(count, text, facts),
    aspect: aspect ?? earlier.aspect,
    // The fast way has one style only.
    level: level ?? (family && earlier.level === 'basic' ? undefined : earlier.level),
    family: family ?? earlier.family,
    color: color ?? earlier.color,
    wantsColor,
    unclear,
    links: [...new Set([...earlier.links, ...linksIn(message)])],
  }
}
