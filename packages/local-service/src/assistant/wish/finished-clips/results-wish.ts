import { countNamed, type MarkedPassage, type Reading } from '../../../requests/index.ts'
import { clipsThat } from '../../../runs/brief.ts'
import { arranged, keepingOf, ofUnknown } from '../clip-set/arranged.ts'
import { earlierIn } from '../clip-set/clips-gone.ts'
import { setWanted } from '../clip-set/set-wanted.ts'
import { idsMeant, withoutClips } from '../clips-spoken-of/clips-meant.ts'
import { speaksOfOne } from '../clips-spoken-of/number-words.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { changesPlan, type Latest, wantsOthers, type Wish } from '../wish.ts'
import { clipsAfter } from './clips-there.ts'
import { onlyThose, planFor } from './plan-for-some.ts'

/** "The first ones were better, but square": more is wanted than to have them back. */
function wantsMore({ said: { text, looks, passages } }: Latest, { results, sets }: Wish): boolean {
  const { aspect, level, family, color } = looks
  const { projectIds, shapes } = results!
  const before = sets!.at(-1)!
  const ofBack = shapes.filter((_, at) => !before.includes(projectIds[at]!))
  if (/\bundo\b/i.test(text)) return false
  return (
    passages.some(({ mark }) => mark === 'further') ||
    Boolean(level ?? family ?? color) ||
    (ofBack.length > 0 ? ofBack : shapes).some((each) => each !== (aspect ?? each))
  )
}

/** What a message orders for finished clips; others may get the same. */
function orderIn({ order, results }: Wish, { acts, said }: Latest): Wish['order'] {
  if (acts.includes('more')) return undefined
  // "Make it 4", of 5, takes some out.
  const isCount = ({ mark, text }: MarkedPassage): boolean =>
    mark === 'count' && (countNamed(text, results!.titles.length) ?? NaN) < results!.titles.length
  if (acts.every((act) => act === 'change') && said.passages.some(isCount))
    return { ...said, acts: ['tool'], subjects: ['delete'], passages: [] }
  return changesPlan(acts) || acts.includes('tool') ? said : order
}

/**
 * What somebody wants of results that are there: those that they mean are changed, as they were
 * asked for, and no others. `read` is what their message does to all.
 */
export const wishOfResults = (shown: Wish, read: Wish, text: string, facts: Facts): Wish => ({
  ...wishOfThose(shown, read, text, facts),
  order: orderIn(shown, read.latest!),
})

/** What takes the place of none is a further one. */
const besideAll = (said: Reading): Reading => ({
  ...said,
  acts: said.acts.map((act) => (act === 'others' ? 'more' : act)),
})

function wishOfThose(shown: Wish, read: Wish, text: string, facts: Facts): Wish {
  const set = setWanted(shown, read.latest!, facts)
  if (set === 'there') return ofUnknown(shown, read.latest!)
  if (set === 'gone') return ofUnknown(shown, read.latest!, facts.resultsOf(earlierIn(shown)))
  const there = set ? arranged(shown, set, facts) : shown
  if (set && !wantsMore(read.latest!, there)) return { ...there, latest: read.latest }
  const next = there === shown ? read : changedWish(there, text, facts)
  const latest = next.latest!
  if (!changesPlan(latest.acts) || latest.missed) return next
  // "Clip 9", of five
  const isNowhere = latest.said.passages.some(
    ({ mark, text: words }) => mark === 'results' && latest.doubted.includes(words),
  )
  // What was deleted is not there, whoever wants it back.
  const isBack = latest.said.subjects.includes('back')
  if (isNowhere && !isBack) return ofUnknown(there, latest)
  const ids = idsMeant(there, latest)
  // "A different one, please" and "the sauna, then" can come beside them all, "swap one of them" can't.
  const isNamed = latest.said.passages.some(({ mark }) => mark === 'wanted')
  const isFurther = latest.acts.includes('others') && (isNamed || speaksOfOne(latest.text))
  if (!ids && (!isFurther || latest.spoken.isOfSome))
    return isBack ? next : ofUnknown(there, latest)
  const meant = ids ? onlyThose(there, ids, latest, facts) : there
  const plan = ids
    ? changedWish(meant, text, facts, withoutClips(latest))
    : changedWish(there, text, facts, besideAll(latest.said))
  if (plan.latest!.isByHand) return next
  return { ...planFor(there, meant, ids ?? [], plan, latest), spokenOf: next.spokenOf }
}

/** An answer to a question about a plan, or what is said instead of one. */
export function wishAfterQuestion(open: Wish, { said }: Latest, text: string, facts: Facts): Wish {
  const ids = [...clipsThat(open, 'changed'), ...clipsThat(open, 'replaced')]
  // "The fast way" amends what was asked for, and says nothing of what there is.
  const isOnlyLook = said.passages.length === 0 && !wantsOthers(said)
  const meant = { ...open, results: facts.resultsOf(ids), isDone: open.isDone && !isOnlyLook }
  const plan = { ...changedWish(meant, text, facts, said), isDone: open.isDone }
  const clips = open.clips && clipsAfter(open.clips, open, plan)
  return { ...plan, ...keepingOf(open), clips, open: 'changed' }
}
