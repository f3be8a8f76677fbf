import { tellingStemsIn } from '../../english/words.ts'
import {
  askedOf,
  countNamed,
  type MarkedPassage,
  type Reading,
  type PlanLine,
  sharesIn,
  struckOf,
  topicNamed,
  topicPhraseOf,
  withPlanLines,
} from '../../requests/index.ts'
import { furtherIn } from './clip-count.ts'
import { type Marked, markedIn } from './marked.ts'
import { isSame, isTelling } from './named-topics.ts'
import { exchangedIn } from './planned-clips.ts'
import { type Planned, shareLineOf } from './topic-shares.ts'

/** "One more, about the leaf": those that are planned keep their topic. */
function furtherLinesOf(
  phrases: string[],
  marked: Marked,
  { request, count }: Planned,
): PlanLine[] {
  const number = furtherIn(marked) ?? phrases.length
  // "One more about the leaf and the root" is one.
  const shares =
    number === phrases.length
      ? phrases.map((phrase) => ({ count: 1, phrase }))
      : [{ count: number, phrase: new Intl.ListFormat('en').format(phrases) }]
  const { wanted } = askedOf(request)
  const [topic, ...others] = wanted
  if (!topic) return shares.map((share) => shareLineOf('Some about', share))
  const isCounted = topic.count !== undefined || others.length > 0 || !count
  const own = isCounted ? wanted : [{ ...topic, count }]
  const alike = (phrase: string) => own.find((each) => isSame(phrase, each))
  return [
    ...(isCounted ? [] : [shareLineOf('Clips about', { count, phrase: topic.phrase })]),
    ...shares.map(({ count, phrase }) => {
      const known = alike(phrase)
      const all = { count: count + (known?.count ?? 0), phrase: known?.phrase ?? phrase }
      return shareLineOf('Clips about', all)
    }),
  ]
}

/** "2 about the roof and 3 about the cellar", "one of them about the dog" */
function shareLinesOf({ text, passages }: Reading, planned: Planned): PlanLine[] | undefined {
  const { request, isOfNewClips } = planned
  const shares = sharesIn(passages, text, planned.count)
  // "3, and one of them about the dog"
  const isOfAll = passages.some(({ mark }) => mark === 'some')
  const totals = passages.flatMap(({ mark, text }) =>
    isOfAll && mark === 'count' ? (countNamed(text, planned.count) ?? []) : [],
  )
  const count = totals.at(-1) ?? planned.count ?? 1
  const [share, ...others] = shares
  if (!share || (others.length === 0 && isOfNewClips)) return undefined
  // "Two on squats, and the rest on the deadlift"
  const left = passages
    .filter((each) => each.mark === 'wanted' && !shares.some(({ phrase }) => phrase === each.text))
    .map((each): PlanLine => ['One of them about', topicPhraseOf(each.text)])
  if (others.length === 0 && share.count < count && askedOf(request).wanted.length <= 1)
    return [shareLineOf('Some about', share), ...left]
  // "2 about glazing and 2 about the wheel", of four, leave none for anything else.
  const isOfEach = shares.reduce((sum, each) => sum + each.count, 0) === planned.count
  const ended: PlanLine[] = isOfEach ? [['About', 'anything']] : []
  return [...ended, ...shares.map((each) => shareLineOf('Clips about', each)), ...left]
}

/** "2 of each" */
function eachLinesOf(marked: Marked, wanted: string[], { request }: Planned): PlanLine[] {
  const count = countNamed(marked('each').at(-1) ?? '')
  const topics = [...askedOf(request).wanted.map(({ phrase }) => phrase), ...wanted]
  const isOfSeveral = count !== undefined && topics.length > 1
  return isOfSeveral ? topics.map((phrase) => shareLineOf('Clips about', { count, phrase })) : []
}

/** What is wanted besides joins what the plan is still about. */
function newLinesOf(wanted: string[], { request, form, count = 1 }: Planned, isOpen: boolean) {
  const [topic, ...others] = askedOf(request).wanted
  // Of clips that each have their topic, none is about two.
  const isOfAll = others.length === 0 && topic?.count === undefined
  const isJoining = isOfAll && (topic !== undefined || isOpen)
  const isOfSome = isJoining && (form === 'clips' ? count > wanted.length : form !== 'teaser')
  return wanted.map((phrase): PlanLine => [
    isOfSome ? 'One of them about' : 'With',
    topicPhraseOf(phrase),
  ])
}

/** "3 clips of the best moments instead" */
const ANYTHING =
  /\b(?:anything|whatever|highlights|(?:best|strongest) (?:bits|parts|moments|ones|of))\b/i

/** "Anything else", where nothing else is named */
const isOpened = ({ text, passages }: Reading): boolean =>
  ANYTHING.test(text) &&
  /\b(?:instead|else)\b/i.test(text) &&
  passages.every(({ mark }) => mark !== 'wanted')

/** What a message ends of a plan, as far as it can be meant. */
function endsOf(said: Reading, { request, form }: Planned) {
  const { text, passages } = said
  const { ends, letIn, isOpen } = struckOf(request, form === 'edit', said)
  const { wanted } = askedOf(request)
  const has = (mark: MarkedPassage['mark']): boolean => passages.some((each) => each.mark === mark)
  // Who speaks of some clips leaves the others about what they were.
  const isExchanged = has('wanted') && !(form === 'clips' && has('some') && wanted.length === 1)
  const isTopic = (piece: string): boolean => wanted.some(({ phrase }) => phrase === piece)
  const stems = tellingStemsIn(text)
  const isNamed = (piece: string): boolean =>
    tellingStemsIn(piece).some((stem) => stems.includes(stem))
  // "Forget the dog, do winter instead" ends only one of two topics.
  const isOfAll = !wanted.some(({ phrase }) => isNamed(phrase))
  const isGone = passages.length === 0 || ANYTHING.test(text)
  // "No, 11" ends no topic.
  const isMeant = ([, piece]: PlanLine): boolean =>
    isGone || isNamed(piece) || (isTopic(piece) && isExchanged && isOfAll)
  return { ends: [...ends.filter(isMeant), ...letIn], isOpen }
}

/** What is to stay out; where something else takes its place, nobody has to be told that it does. */
const withoutLines = (unwanted: string[], ends: PlanLine[]): PlanLine[] =>
  unwanted
    .filter((phrase) => !ends.some(([, piece]) => isSame(phrase, topicNamed(piece))))
    .map((phrase) => ['Without', topicPhraseOf(phrase)])

/** What clips are about from now on, where their numbers tell it. */
function countedLinesOf(said: Reading, wanted: string[], planned: Planned): PlanLine[] | undefined {
  const marked = markedIn(said)
  const ofEach = eachLinesOf(marked, wanted, planned)
  if (ofEach.length > 0) return ofEach
  if (wanted.length === 0) return undefined
  const isFurther = planned.isMore && !planned.isMade
  return (
    shareLinesOf(said, planned) ?? (isFurther ? furtherLinesOf(wanted, marked, planned) : undefined)
  )
}

/** "Now 2 clips about herbs" */
const isCounted = ({ passages }: Reading): boolean =>
  passages.some(({ mark }, at) => mark === 'count' && passages[at + 1]?.mark === 'wanted')

/** What a plan is about from now on: what the message strikes goes, what it names comes. */
export function topicLinesOf(said: Reading, planned: Planned): PlanLine[] {
  const { request, form, isMade, isOfNewClips } = planned
  const marked = markedIn(said)
  const wanted = marked('wanted').filter(isTelling)
  const exchanged = isMade ? [] : exchangedIn(marked)
  const unwanted = [...marked('unwanted'), ...exchanged].filter(isTelling)
  const { ends, isOpen } = endsOf(said, planned)
  const isReplaced = wanted.length > 0 || askedOf(withPlanLines(request, ends)).wanted.length > 0
  const without = withoutLines(unwanted, isReplaced ? ends : [])
  // What comes first or last changes neither clips nor what is made.
  const isOfOrder = said.subjects.includes('sequence') && (isMade || form !== 'summary')
  if (isOfOrder && !isOfNewClips) return without
  const left = { ...planned, request: withPlanLines(request, ends) }
  const counted = form === 'clips' ? countedLinesOf(said, wanted, left) : undefined
  const isOfOthers = wanted.length > 0 && (isOfNewClips || (isMade && isCounted(said)))
  const topics = wanted.map((phrase): PlanLine => ['With', topicPhraseOf(phrase)])
  if (isOfOthers) return [['About', 'anything'], ...without, ...(counted ?? topics)]
  if (isOpened(said)) return [['About', 'anything'], ...without]
  return [...ends, ...without, ...(counted ?? newLinesOf(wanted, left, isOpen))]
}
