import { tellingStemsIn } from '../../../english/words.ts'
import { isOfFilms } from '../../../film-names/film-words.ts'
import {
  askedOf,
  likeOf,
  namesKind,
  type PlanLine,
  type Reading,
  sharesIn,
  struckOf,
  topicNamed,
  topicPhraseOf,
  type TopicShare,
  wantsOfMany,
  withPlanLines,
} from '../../../requests/index.ts'
import { isTelling, type Marked, markedIn } from '../marked.ts'
import { furtherIn } from '../measures/clip-count.ts'
import { isSame } from './named-topics.ts'
import { type Planned, shareLineOf, sharesPlanned } from './topic-shares.ts'
import { ALL_TOPICS, ONLY_NAMED } from './whole-list.ts'

/** "One more, about the leaf": those that are planned keep their topic. */
function furtherLinesOf(
  phrases: string[],
  marked: Marked,
  { request, count }: Planned,
): PlanLine[] {
  const number = furtherIn(marked) ?? phrases.length
  const further =
    number === phrases.length
      ? phrases.map((phrase) => ({ count: 1, phrase }))
      : [{ count: number, phrase: new Intl.ListFormat('en').format(phrases) }]
  const { wanted } = askedOf(request)
  const [topic, ...others] = wanted
  if (!topic) return further.map(shareLineOf)
  const own = others.length === 0 ? [{ phrase: topic.phrase, count: count ?? 1 }] : []
  const withOwn = (share: TopicShare): TopicShare => {
    const known = [...own, ...wanted].find((each) => isSame(share.phrase, topicNamed(each.phrase)))
    return known ? { count: share.count + (known.count ?? 0), phrase: known.phrase } : share
  }
  return [...own, ...further.map(withOwn)].map(shareLineOf)
}

/** "Put the layoffs in there, too" */
const SAME_CLIP = /\b(?:in|into|to|with) (?:it|there|this|that)\b|\b(?:same|together)\b/i

/** Where each clip has its own story, or nobody has said a number, a further story is a further clip. */
function isClipOfItsOwn({ text }: Reading, { request, count }: Planned): boolean {
  const shares = sharesPlanned({ request, count })
  const isFull = shares.every(({ count, topics: [topic] }) => topic && (topic.count ?? count === 1))
  return isFull && !SAME_CLIP.test(text)
}

/** What is wanted besides joins what the plan is still about. */
function newLinesOf(named: string[], planned: Planned, isOpen: boolean) {
  const { request, form, count = 1 } = planned
  const known = askedOf(request).wanted
  const isKnown = (phrase: string) => known.some((each) => each.phrase.endsWith(phrase))
  const wanted = named.filter((phrase) => !isKnown(topicPhraseOf(phrase)))
  // Of clips that each have their topic, none is about two.
  const hasOthers =
    form !== 'clips' ||
    sharesPlanned(planned).some(({ topics }) => topics.every((each) => !each.count))
  const isJoining = hasOthers && (known.length > 0 || isOpen)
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
const isOpened = (text: string): boolean =>
  ANYTHING.test(text) && /\b(?:instead|else)\b/i.test(text)

/** Who has a clip for each story, and wants more, wants other stories. */
function isToldOut({ request, count = 1, ordered }: Planned): boolean {
  const { wanted } = askedOf(request)
  if (wanted.some(({ phrase }) => namesKind(phrase))) return false
  return wanted.length === 1
    ? Math.max(count, ordered) === 1
    : wanted.every((topic) => (topic.count ?? 1) === 1)
}

/** What is to stay out; where something else takes its place, nobody has to be told that it does. */
const withoutLines = (unwanted: string[], ends: PlanLine[]): PlanLine[] =>
  unwanted
    .filter((phrase) => !ends.some(([, piece]) => isSame(phrase, topicNamed(piece))))
    .map((phrase) => ['Without', topicPhraseOf(phrase)])

/** What a plan is about from now on: what the message strikes goes, what it names comes. */
export function topicLinesOf(said: Reading, planned: Planned): PlanLine[] {
  const { request, form, isMade, isMore, isOfNewClips } = planned
  const marked = markedIn(said)
  const unwanted = marked('unwanted').filter(isTelling)
  const struck = struckOf(request, planned, said)
  // What was cut out of finished clips comes back into these, and needs none of its own.
  const isBack = (phrase: string): boolean =>
    isMade && struck.letIn.some(([, refused]) => isSame(phrase, topicNamed(refused)))
  const wanted = marked('wanted').filter((phrase) => isTelling(phrase) && !isBack(phrase))
  // Whatever is made anew is about what is named now.
  const isFurther = isMade && isMore && isToldOut(planned)
  const isAnew = wanted.length > 0 ? isOfNewClips : isFurther || isOpened(said.text)
  // "Not the part where she had to go outside" leaves the story in that it belongs to.
  const isNamed = ([, piece]: PlanLine): boolean =>
    unwanted.length === 0 ||
    wanted.length > 0 ||
    tellingStemsIn(piece).some((stem) => tellingStemsIn(unwanted.join(' ')).includes(stem))
  const ends: PlanLine[] = isAnew ? [ALL_TOPICS] : struck.ends.filter(isNamed)
  const left = { ...planned, request: withPlanLines(request, [...ends, ...struck.letIn]) }
  const isReplaced = wanted.length > 0 || askedOf(left.request).wanted.length > 0
  const without = withoutLines(unwanted, isReplaced ? struck.ends : [])
  const isKnown = (phrase: string): boolean =>
    askedOf(left.request).wanted.some((topic) => isSame(phrase, topic))
  const shares = sharesIn(said.passages, planned.count)
  // "Make them funny" is said of all.
  const likes = shares.length > 0 ? [] : wanted.filter((phrase) => likeOf(phrase))
  const others = wanted.filter((phrase) => !likes.includes(phrase))
  const isAdded =
    isMore || (ends.length === 0 && !wanted.some(isKnown) && isClipOfItsOwn(said, left))
  const further = isAdded && !isMade ? furtherLinesOf(others, marked, left) : undefined
  // "2 more from the interview, one of them about the dog"
  const films = others.filter(
    (phrase) =>
      isOfFilms(topicNamed(phrase).stems) && !shares.some((share) => share.phrase === phrase),
  )
  const ofShares = [
    ...films.map((phrase): PlanLine => ['With', phrase]),
    ...shares.map(shareLineOf),
  ]
  const counted = shares.length > 0 ? ofShares : further
  const { wanted: staying } = askedOf(left.request)
  const isOnlyNamed = others.length > 0 && staying.length === 0 && (isAnew || !struck.isOpen)
  const topics =
    (form === 'clips' && others.length > 0 ? counted : undefined) ??
    newLinesOf(others, left, (struck.isOpen && !isAnew) || wantsOfMany(said.text))
  const moods = likes.map((phrase): PlanLine => ['With', phrase])
  const only = isOnlyNamed ? [ONLY_NAMED] : []
  return [...ends, ...struck.letIn, ...only, ...without, ...moods, ...topics]
}
