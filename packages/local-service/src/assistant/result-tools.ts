import { isLength, type MarkedPassage, type Subject } from '../requests/index.ts'
import type { Goal } from '../runs/brief.ts'
import { isOneOfThem } from './later-message/clip-count.ts'
import { REPLIES } from './replies.ts'
import { isOfTools, type Latest, type Wish } from './wish.ts'

type Later = NonNullable<Latest['later']>

const isIn = <Table extends object>(
  subject: string,
  table: Table,
): subject is string & keyof Table => Object.hasOwn(table, subject)

/** What a message is about beside its plan; who only names a clip wants it cut differently. */
function subjectsOf({ later }: Latest, goal: Goal | undefined, isTooled: boolean): Subject[] {
  const { subjects = [], passages = [] } = later?.said ?? {}
  const has = (mark: MarkedPassage['mark']): boolean => passages.some((each) => each.mark === mark)
  const isSaid = (each: Subject): boolean =>
    (each === 'captions' && subjects.includes('words')) ||
    (each === 'delete' && subjects.includes('cut')) ||
    // A new run leaves it out.
    (each === 'cut' && later?.isChange === true)
  const told = subjects.filter((each) => isIn(each, REPLIES.tools) && !isSaid(each))
  // What somebody misses in a whole video was cut from it.
  if (goal === 'EDIT' && has('wanted')) return ['slow']
  return isTooled && told.length === 0 && !has('other') ? ['cut'] : told
}

/** What there is to say of a plan that nobody has started. */
function answersToPlan({ said, spoken, isChange }: Later, subjects: Subject[]): string[] {
  const isOfLook = said.looks.length || said.looks.aspect || said.passages.some(isLength)
  if (spoken.isOfSome && !isChange)
    return [isOfLook ? REPLIES.asides.oneByOne : REPLIES.asides.notChosen]
  return subjects.flatMap((each) => (isIn(each, REPLIES.planned) ? REPLIES.planned[each] : []))
}

/** Where somebody does by hand what no plan does. */
export function toolAnswersTo({ latest, goal, isDone = false, results }: Wish): string[] {
  if (!latest?.later) return []
  const { said, spoken } = latest.later
  const isTooled = isOfTools(latest, isDone)
  const subjects = subjectsOf(latest, goal, isTooled)
  if (!isDone) return answersToPlan(latest.later, subjects)
  if (said.subjects.includes('back')) return [REPLIES.asides.back]
  const { aspect } = said.looks
  if (isTooled && aspect && aspect !== 'own')
    return [REPLIES.shapeOfOne.replace('{shape}', REPLIES.shapes[aspect])]
  const { titles = [] } = results ?? {}
  const named = (titles.length === 1 ? [0] : spoken.places).flatMap((at) => titles[at] ?? [])
  const type = isOneOfThem(said.text) ? 'disjunction' : 'conjunction'
  const told = new Intl.ListFormat('en', { type }).format(named.map((title) => `“${title}”`))
  return subjects.flatMap((each) =>
    isIn(each, REPLIES.tools)
      ? REPLIES.tools[each].replace('{result}', () => told || REPLIES.anyResult)
      : [],
  )
}
