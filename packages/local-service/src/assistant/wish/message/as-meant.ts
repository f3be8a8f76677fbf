import { tellingStemsIn } from '../../../english/words.ts'
import {
  type Act,
  countNamed,
  EXCEPTING,
  isLength,
  listIn,
  type MarkedPassage,
  numbersIn,
  questionsIn,
  type Reading,
  shapeIn,
} from '../../../requests/index.ts'
import { spokenIn } from '../clips-spoken-of/clips-spoken-of.ts'
import { withMentioned } from '../clips-spoken-of/mentioned-clips.ts'
import { speaksOfOne } from '../clips-spoken-of/number-words.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { withNamedClips } from '../clips-spoken-of/titled-clips.ts'
import { withLengthOfOther } from '../measures/lengths-alike.ts'
import { placesTelling } from '../named-clips/clips-about.ts'
import { OTHERS } from '../named-clips/clips-grouped.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { ANY_NEW, besideUnlessGone } from './giving-way.ts'
import { asOfQuestions } from './questions-there.ts'

/** "A square one of each", "turn it into a wide clip", "bigger captions on all of them" */
const THOSE = /\b(?:it|them|they|these|those|all|both|each|every)\b/i

/** Of several, nobody can tell which is to be "a wide one": it comes beside them, and so does "a new one". */
function isFurtherInLook(
  { text, acts, looks, passages }: Reading,
  { present: { state, count }, newest }: PresentPlan,
): boolean {
  const isOfSeveral = count !== 1 && newest.length !== 1
  const isOnlyLook = looks.aspect !== undefined && passages.length === 0 && !THOSE.test(text)
  return (
    state === 'made' && acts.includes('change') && isOnlyLook && isOfSeveral && speaksOfOne(text)
  )
}

/** "Could it be done for 20 credits?" wants as many as these pay for. */
const isLimited = ({ credits }: Reading): boolean => credits !== undefined

const SHAPES = new Set<string>(['upright', 'wide', 'square'])
const isNaming = ({ mark }: MarkedPassage): boolean => mark === 'results' || mark === 'wanted'

const POINTING = /\b(?:it|they|them|this|that|these|those|all|both)\b/i

/** "15 seconds each for the hike and the letter", but not "make it 15 seconds for the boss" */
function withList({ text, passages }: Reading): MarkedPassage[] {
  const names = POINTING.test(text) ? [] : listIn(text)
  const known = { mark: 'wanted', likelihood: 1, contrary: 0 } as const
  return [...passages, ...names.map((name) => ({ ...known, ...name }))]
}

/**
 * "Do the bee one as well", "2 in widescreen, the bees and the letter": what no clip tells, and a film does, is a new
 * one, and nothing is said of those that are there.
 */
function withNewNamed(said: Reading, plan: PresentPlan): Reading {
  const { acts, subjects } = said
  const passages = said.passages.every(isLength) ? withList(said) : said.passages
  const telling = passages.filter((each) => isNaming(each) && tellingIn(each.text).length > 0)
  const isCount = ({ mark, text }: MarkedPassage): boolean =>
    mark === 'results' && /^[\p{L}\d]+$/u.test(text) && countNamed(text) === telling.length
  const isOnlyNaming =
    plan.present.state === 'made' &&
    acts.every((act) => act === 'change' || act === 'more') &&
    subjects.every((subject) => SHAPES.has(subject)) &&
    telling.length > 0 &&
    passages.every((each) => telling.includes(each) || isLength(each) || isCount(each)) &&
    telling.every(({ text }) => plan.isUntold(text))
  if (!isOnlyNaming) return said
  return {
    ...said,
    acts: ['more'],
    passages: passages.map((each): MarkedPassage => {
      if (isLength(each)) return each
      return telling.includes(each)
        ? { ...each, mark: 'wanted', text: withoutOne(each.text) }
        : { ...each, mark: 'further' }
    }),
  }
}

/** "And the long table makes five": the number of a plan with all that is named beside it */
function withFurtherNamed(said: Reading, { present }: PresentPlan): Reading {
  const { text, acts, passages } = said
  const named = passages.filter(({ mark }) => mark === 'wanted').length
  const isCounted = acts.includes('more') || passages.some(({ mark }) => mark === 'count')
  const isSum = named > 0 && numbersIn(text).includes((present.count ?? NaN) + named)
  return isSum && !isCounted ? { ...said, acts: ['change', 'more'] } : said
}

const LENGTHS = new Set(['length', 'most', 'least'])

/** "It stops too early, make it a minute", "without the salmon": a plan cuts by lengths and by what is said. */
function isOfPlan({ subjects, passages }: Reading, { said = () => [] }: PresentPlan): boolean {
  const isSaid = (text: string): boolean => {
    const told = tellingStemsIn(said().join(' '))
    return tellingIn(text).some((stem) => told.includes(stem))
  }
  return (
    subjects.every((each) => each === 'cut') &&
    passages.some(({ mark, text }) => LENGTHS.has(mark) || (mark === 'unwanted' && isSaid(text)))
  )
}

/** "Something shorter instead", "put another one in its place" */
const ANY_INSTEAD =
  /\b(?:something|another|a \p{L}+ one)\b[^.,;!?]* (?:instead|in (?:its|their) place|for (?:it|them|that))\b/iu

/** "The last two can go, rather one about the sea": others take their place. */
const isExchanged = ({ text, acts, subjects, passages }: Reading): boolean =>
  subjects.every((each) => each === 'delete') &&
  subjects.length > 0 &&
  passages.some(({ mark }) => mark === 'results') &&
  (ANY_NEW.test(text) ||
    ((acts.includes('others') || !acts.includes('more')) &&
      (passages.some(({ mark }) => mark === 'wanted') || ANY_INSTEAD.test(text))))

/** "Only the sea and the ferry should go", but not "only the sea stays and the ferry can go" */
const ONLY_GOING =
  /(?<=^\W*|[.,:;!?]\s+|\b(?:no|sorry|and|but) )(?:only|just) (?:(?!\b(?:keep|stays?|so|but|while|others?|rest|every\w*)\b)[^.,:;!?])*\b(?:should|can|must|may|(?:has|have|had) to) go\b/gi

function withOnlyGoing(said: Reading): Reading {
  const spans = [...said.text.matchAll(ONLY_GOING)]
  const isGoing = ({ start }: MarkedPassage): boolean =>
    spans.some(({ 0: words, index }) => start >= index && start < index + words.length)
  if (!said.subjects.includes('delete') || spans.length === 0) return said
  const passages = said.passages.map((each): MarkedPassage => {
    return each.mark === 'kept' && isGoing(each) ? { ...each, mark: 'results' } : each
  })
  return { ...said, passages }
}

/** "Delete only the sea, the others stay": where the others stay, what is named beside them goes. */
function withGoing(read: Reading): Reading {
  const said = withOnlyGoing(read)
  const { subjects, passages } = said
  const isOfOthers = ({ text }: MarkedPassage): boolean => OTHERS.test(text)
  const isStaying =
    subjects.includes('delete') &&
    passages.every(({ mark }) => mark === 'kept') &&
    passages.some(isOfOthers) &&
    !passages.every(isOfOthers)
  if (!isStaying) return said
  const marked = passages.map((each) =>
    isOfOthers(each) ? each : { ...each, mark: 'results' as const },
  )
  return { ...said, passages: marked }
}

/** Where people watch and write, which is nothing that a film tells */
const AUDIENCE =
  /^(?:the |my |our )?(?:comments?|feed|newsletter|group chat|timeline|channel|followers)$/i

/** "Something people would argue about in the comments" */
const withoutAudience = (said: Reading): Reading => ({
  ...said,
  passages: said.passages.filter(
    ({ mark, text, start }) =>
      mark !== 'wanted' ||
      !AUDIENCE.test(text) ||
      !/\b(?:in|on|under|for|to) $/i.test(said.text.slice(0, start)),
  ),
})

const REFUSED = new RegExp(String.raw`\b(?:not|no|without|${EXCEPTING})(?: (?:with|about))? $`, 'i')

/** "Two more, but not the pickle one", which is no clip that is there: nothing new is to tell of it. */
function withStoriesRefused(said: Reading, plan: PresentPlan): Reading {
  const isRefused = ({ mark, text, start }: MarkedPassage): boolean =>
    mark === 'results' &&
    REFUSED.test(said.text.slice(0, start)) &&
    tellingIn(text).length > 0 &&
    placesTelling(text, plan).length === 0
  if (!said.acts.some((act) => act === 'more' || act === 'others')) return said
  const passages = said.passages.map((each): MarkedPassage => {
    return isRefused(each) ? { ...each, mark: 'unwanted', text: withoutOne(each.text) } : each
  })
  return { ...said, passages }
}

const withoutOne = (name: string): string => name.replace(/ ones?$/i, '')

const IN_PLACE = /\b(?:instead of|in place of) $/i

/** "One about the shop, instead of the last one" is no further one. */
const isInPlace = ({ text, acts, passages }: Reading): boolean =>
  acts.includes('more') &&
  passages.some(({ mark, start }) => mark === 'results' && IN_PLACE.test(text.slice(0, start)))

/** "Now one for YouTube, in landscape": whoever counts further ones wants none of those changed. */
const isFurther = ({ acts, passages }: Reading): boolean =>
  acts.includes('change') && passages.some(({ mark }) => mark === 'further')

/** "Got any others?", beside a single clip: several take no place of one. */
const isOfOthers = ({ text, acts, passages }: Reading, { present }: PresentPlan): boolean =>
  present.count === 1 &&
  acts.includes('others') &&
  passages.length === 0 &&
  /\b(?:others|other (?:ones|clips))\b(?!.*\binstead\b)/i.test(text)

/** "Make it 25 seconds, and how much was all this?": whatever else a message does, it asks the same. */
const doing = (act: Act, said: Reading): Act[] => [act, ...questionsIn(said)]

/** "They came out square and should be tall": the shape that clips have is only told. */
function withOtherShape(said: Reading, plan: PresentPlan): Reading {
  const { text, looks } = said
  const { places } = spokenIn(said, plan)
  const shapes = plan.shapes?.filter((_, at) => places.length === 0 || places.includes(at)) ?? []
  if (shapes.length === 0 || shapes.some((shape) => shape !== looks.aspect)) return said
  const named = new Set(text.split(/\s+/).flatMap((word) => shapeIn(word) ?? []))
  const [aspect, ...others] = [...named].filter((shape) => shape !== looks.aspect)
  return aspect && others.length === 0 ? { ...said, looks: { ...looks, aspect } } : said
}

/** What a message does, where what there is tells more of it than its own words. */
export function asMeant(read: Reading, plan: PresentPlan, request: string): Reading {
  const said = asOrdered(withoutAudience(read), plan, request)
  return plan.present.state === 'made' ? besideUnlessGone(withOtherShape(said, plan)) : said
}

function asOrdered(read: Reading, plan: PresentPlan, request: string): Reading {
  const isMade = plan.present.state === 'made'
  const own = isMade ? withStoriesRefused(withLengthOfOther(read, plan), plan) : read
  const said = withNewNamed(
    withNamedClips(withMentioned(withGoing(asOfQuestions(own, request)), plan), plan),
    plan,
  )
  if (isMade && isInPlace(said)) return { ...said, acts: doing('others', said) }
  if (isMade && isExchanged(said)) return { ...said, acts: doing('others', said), subjects: [] }
  if (isMade && (isFurther(said) || isOfOthers(said, plan)))
    return { ...said, acts: doing('more', said) }
  const further = isMade ? said : withFurtherNamed(said, plan)
  if (further !== said) return further
  if (!isMade && isLimited(said))
    return { ...said, acts: [...new Set([...said.acts, 'change' as const])] }
  if (isMade && said.acts.includes('tool') && isOfPlan(said, plan))
    return { ...said, acts: doing('change', said), subjects: [] }
  return isFurtherInLook(said, plan) ? { ...said, acts: doing('more', said) } : said
}
