import { readingOf, withPlanLines } from '../../requests/index.ts'
import { countOfAll } from '../count-of-all.ts'
import { linksIn } from '../links.ts'
import { changesPlan, type Facts, goalOf, isOfTools, type Latest, type Wish } from '../wish.ts'
import { actsMeantIn } from './meant-acts.ts'
import { planChangeOf } from './plan-change.ts'
import { presentOf } from './present.ts'

/** A plan, or what was made of it, after a further message. */
export function changedWish(earlier: Wish, message: string, facts: Facts): Wish {
  const plan = presentOf(earlier, facts)
  const read = readingOf(message, plan.present)
  const said = { ...read, acts: actsMeantIn(read, plan.present) }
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
