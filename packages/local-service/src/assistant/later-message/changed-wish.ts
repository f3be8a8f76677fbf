import {
  type Act,
  isLength,
  type Reading,
  readingOf,
  withPlanLines,
  messageLineOf,
} from '../../requests/index.ts'
import { countOfAll } from '../count-of-all.ts'
import { linksIn } from '../links.ts'
import {
  changesPlan,
  type Facts,
  goalOf,
  isOfTools,
  type Latest,
  wantsOthers,
  type Wish,
} from '../wish.ts'
import { planChangeOf } from './plan-change.ts'
import { presentOf } from './present.ts'

const SEVERAL = /\b(?:them|they|these|those|all|both|clips)\b/i

/** "It" after a message about one clip is still that one, unless all of them get another shape. */
const isOfSameClip = ({ text, acts, subjects, looks, passages }: Reading): boolean =>
  !SEVERAL.test(text) &&
  !wantsOthers({ acts }) &&
  !looks.aspect &&
  !looks.level &&
  (subjects.includes('back') || passages.every(isLength))

/** "Yes, the fast one is fine" answers the question for the way. */
const actsMeantIn = ({ acts, looks }: Reading): Act[] =>
  looks.level && acts.includes('go') ? ['change'] : acts

/** A plan, or what was made of it, after a further message. */
export function changedWish(earlier: Wish, message: string, facts: Facts): Wish {
  const plan = presentOf(earlier, facts)
  const read = readingOf(messageLineOf(message), plan.present)
  const said: Reading = { ...read, acts: actsMeantIn(read) }
  const { text, acts } = said
  const before = isOfSameClip(said) ? (earlier.spokenOf ?? []) : []
  const change = planChangeOf(said, earlier.request, plan, before)
  const { form, lines, count, spoken, doubted, unclear, beside } = change
  const isChange = lines.length > 0 || count !== plan.present.count
  const latest: Latest = { text, acts, said, spoken, doubted, isChange, beside }
  const spokenOf = spoken.places
  if (!changesPlan(acts) || isOfTools(latest, earlier.isDone === true))
    return { ...earlier, latest, spokenOf }
  // A planned clip has no look of its own.
  const isOfAll =
    !spoken.isOfSome || wantsOthers(latest) || said.passages.some(({ mark }) => mark === 'wanted')
  const looks = isOfAll ? said.looks : undefined
  const { level, family, color, wantsColor = false } = looks ?? {}
  return {
    ...earlier,
    latest,
    spokenOf,
    request: withPlanLines(earlier.request, lines),
    goal: form ? goalOf(form) : earlier.goal,
    count: countOfAll(count, text, facts),
    aspect: looks?.aspect ?? earlier.aspect,
    // The fast way has one style only.
    level: level ?? (family && earlier.level === 'basic' ? undefined : earlier.level),
    family: family ?? earlier.family,
    color: color ?? earlier.color,
    wantsColor: wantsColor && !earlier.isDone,
    unclear,
    links: [...new Set([...earlier.links, ...linksIn(message)])],
  }
}
