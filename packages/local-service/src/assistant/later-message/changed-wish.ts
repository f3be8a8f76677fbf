import {
  type Act,
  isLength,
  isPublishing,
  type LaterReading,
  laterReadingOf,
  type MarkedPassage,
  type Present,
  shapeNamed,
  withPlanLines,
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
const isOfSameClip = ({ text, acts, subjects, looks, passages }: LaterReading): boolean =>
  !SEVERAL.test(text) &&
  !wantsOthers({ acts }) &&
  !looks.aspect &&
  !looks.level &&
  (subjects.includes('back') || passages.every(isLength))

/** "Write me a caption with hashtags" */
const POST_TEXT =
  /\bhashtags?\b|\b(?:title|description|text)\b[^.!?]*\bon youtube\b|\b(?:write|text|caption)\b[^.!?]*\b(?:a post|to post|my post|the post|(?:send|go|post) with)\b/i

const SECONDS = /\b(?:few|couple(?: of)?|[1-9]) (?:more )?sec/i
const CUT_BEFORE = /\byou(?:'ve| have)? (?:cut|took|taken|removed|chopped|deleted)\b/i

/** What a message does, where what it names and what there is leave no doubt about it. */
function actsMeantIn(
  { text, acts, subjects, looks, passages }: LaterReading,
  { state, form, count }: Present,
  isWayOpen: boolean,
): Act[] {
  // "Yes, the fast one is fine"
  if (isWayOpen && looks.level && acts.includes('go')) return ['change']
  const has = (...marks: MarkedPassage['mark'][]): boolean =>
    passages.some(({ mark }) => marks.includes(mark))
  const asChange = (meant: Act): Act[] => acts.map((act) => (act === meant ? 'change' : act))
  // "5 more seconds at the end" are added by hand, and so is what "you cut out around minute 12".
  const isCut = subjects.includes('cut') && !has('from', 'leftOut')
  const isOfOneEnd = has('longer', 'shorter') && count === 1 && SECONDS.test(text)
  // Another order of one that is made is the editor's.
  const isByHand = isCut || isOfOneEnd || subjects.includes('sequence')
  if (state === 'made' && (isByHand || CUT_BEFORE.test(text)))
    return acts.map((act) => (act === 'change' ? 'tool' : act))
  // "Can you post it to TikTok?"
  if (passages.length === 0 && isPublishing(text)) return ['place']
  // A part of the film can be left out of a whole one by a new run, and out of a clip by hand.
  if (form !== 'clips' && has('from', 'leftOut')) return asChange('tool')
  // Who wants one upright, or "the same three", wants no other moments.
  const isOfSame = has('results') || /\bthe same\b/i.test(text)
  const isOfShape = looks.aspect && isOfSame && !has('wanted', 'unwanted')
  return isOfShape ? acts.map((act) => (wantsOthers({ acts: [act] }) ? 'change' : act)) : acts
}

/** A plan, or what was made of it, after a further message. */
export function changedWish(earlier: Wish, message: string, facts: Facts): Wish {
  const plan = presentOf(earlier, facts)
  const read = laterReadingOf(message, plan.present)
  const said: LaterReading = POST_TEXT.test(read.text)
    ? { ...read, acts: ['ask'], subjects: ['post'], passages: [] }
    : { ...read, acts: actsMeantIn(read, plan.present, !earlier.level) }
  const { text, acts } = said
  const before = isOfSameClip(said) ? (earlier.spokenOf ?? []) : []
  const change = planChangeOf(said, earlier.request, plan, before)
  const { form, lines, count, spoken, doubted, unclear, beside } = change
  const isChange = lines.length > 0 || count !== plan.present.count
  const latest: Latest = { text, acts, later: { said, spoken, doubted, isChange, beside } }
  const spokenOf = spoken.places
  if (!changesPlan(acts) || isOfTools(latest, earlier.isDone === true))
    return { ...earlier, latest, spokenOf }
  // A planned clip has no look of its own.
  const looks = spoken.isOfSome && !wantsOthers(latest) ? undefined : said.looks
  const { level, family, color, wantsColor = false } = looks ?? {}
  // "Square, no, wide" of square ones wants the other.
  const isSameShape =
    looks?.aspect !== undefined && looks.aspect === earlier.aspect && /\b(?:no|not)\b/i.test(text)
  const aspect = isSameShape ? shapeNamed(text) : looks?.aspect
  return {
    ...earlier,
    latest,
    spokenOf,
    request: withPlanLines(earlier.request, lines),
    goal: form ? goalOf(form) : earlier.goal,
    count: countOfAll(count, text, facts),
    aspect: aspect ?? earlier.aspect,
    // The fast way has one style only.
    level: level ?? (family && earlier.level === 'basic' ? undefined : earlier.level),
    family: family ?? earlier.family,
    color: color ?? earlier.color,
    wantsColor: wantsColor && !earlier.isDone,
    unclear,
    links: [...new Set([...earlier.links, ...linksIn(message)])],
  }
}
