import type { Part } from '../../../choosing/index.ts'
import { wordsWithTagsIn } from '../../../english/grammar.ts'
import { isOnlyAsking, type Present, questionsIn, type Reading } from '../../../requests/index.ts'
import type { Brief } from '../../../runs/brief.ts'
import { learntKindOf, wantsMoneyBack } from '../../questions/questions-asked.ts'
import type { Kind } from '../../questions/typical-questions.ts'
import { filled, REPLIES } from '../../replies.ts'
import { changesPlan, type Latest } from '../../wish/wish.ts'
import type { ClipValues } from '../clips-told/clips-answered.ts'
import type { Asides, OpenQuestions } from '../reply.ts'

/** By what there is: nothing yet, a plan, a further one beside paid results, or those. */
type Moment = Present['state'] | 'more'
type Answer = string | ({ else?: string } & Partial<Record<Moment, string>>)
const { planned, tools } = REPLIES
const ofTool = (name: keyof typeof tools, text?: string): Answer => ({
  made: tools[name],
  else: text ?? tools[name],
})
/** Who asks how something is done by hand gets the same answer as whoever wants it done. */
const OF_TOOLS = {
  cut: ofTool('cut', planned.cut),
  delete: ofTool('delete'),
  given: ofTool('given', planned.given),
  sound: ofTool('sound', planned.sound),
  words: ofTool('words', planned.words),
}
const ANSWERS: Record<Kind | 'half', Answer> = { ...REPLIES.answers, ...OF_TOOLS }
const TALK = Object.entries(REPLIES.talk)

export type Told = {
  present: Present
  clipWith: OpenQuestions['clipWith']
  clipsSaying: OpenQuestions['clipsSaying']
  before?: OpenQuestions['before']
  /** The plan that is open, and what of the film was told or is shown by clips */
  plan?: Brief
  toldParts?: Part[]
  shownParts?: Part[]
  /** What the answers name */
  values: Record<string, unknown>
  /** What of the clips that are there answers a question */
  ofClips?: (question: string) => ClipValues | undefined
  /** Something has been paid for in this conversation. */
  hasRuns: boolean
  /** The price of another number is asked for than the plan has. */
  isOfOthers: boolean
  offer?: OpenQuestions['offer']
  /** The answer shows a plan, and tells what it costs. */
  isPriced: boolean
  /** Something is said of the message already: a guess at what it asks would only confuse. */
  isAnswered: boolean
}

/** Questions about clips that are there, or else about those that are planned */
const OF_CLIPS = new Set<Kind>([
  'becomes',
  'contents',
  'fits',
  'length',
  'number',
  'shaped',
  'there',
])

const OF_PRICE = ['price', 'again', 'cheaper']

/** What is told about a kind of question, where there is anything to tell. */
function answerTo(kind: Kind, question: string, told: Told): string[] {
  const { present, hasRuns, isOfOthers, isPriced } = told
  // Beside an order, nobody needs to hear that something can't be done, or wasn't understood as a question.
  if (isPriced && [...OF_PRICE, 'myself', 'unknown'].includes(kind)) return []
  const answer = ANSWERS[kind === 'price' && isOfOthers ? 'half' : kind]
  // "That would be two, then?" counts what the answer shows.
  const isOfShown = kind === 'number' && isPriced
  const clips = OF_CLIPS.has(kind) ? told.ofClips?.(question) : undefined
  const values = { ...told.values, ...clips }
  if (typeof answer === 'string') return [filled(answer, values)]
  // Beside a plan, too, somebody may ask about a clip that is there.
  const isOfPlan = isOfShown || (kind === 'becomes' && told.plan !== undefined)
  const state = isOfPlan ? 'plan' : clips?.isOfThere ? 'made' : present.state
  // Beside a further plan, what isn't said of that is said of what there is.
  const further = answer.more ?? answer.plan ?? answer.made
  const text = (state === 'plan' && hasRuns && further) || answer[state]
  return [filled(text ?? answer.else!, values)]
}

const SAD = /👎|😕|🙁|☹|😢|😞|😡|🙄/u

function unclearIn(text: string, { state }: Present): string {
  if (SAD.test(text)) return REPLIES.talk.dislike
  const isGlad = /\p{Extended_Pictographic}/u.test(text) && state === 'made'
  return isGlad ? REPLIES.talk.praise : REPLIES.asides.unclear
}

/** What somebody tells without asking anything. */
function talkOn({ text, acts, said }: Latest, { present, values }: Told): string[] {
  const isPlanned = present.state !== 'none'
  if (acts.length === 0) return isPlanned ? [unclearIn(text, present)] : []
  // An open plan is shown once more.
  if (acts.includes('go') && !acts.includes('chat'))
    return present.state === 'made' ? [filled(REPLIES.answers.wait.made, values)] : []
  if (changesPlan(acts)) return []
  if (said.subjects.includes('stop'))
    return [filled(REPLIES.off[present.state === 'made' ? 'made' : 'else'], values)]
  const talk = TALK.find(([kind]) => said.subjects.some((subject) => subject === kind))
  if (talk) return [talk[1]]
  return isPlanned ? [REPLIES.asides.told] : []
}

const only = (...texts: string[]): Asides => ({
  questions: [],
  beside: '',
  state: 'none',
  toldParts: [],
  shownParts: [],
  clipWith: () => undefined,
  clipsSaying: () => ({ all: [], isAny: false }),
  told: () => texts,
})

/** "It's for a school project about bees", of a message that asks if there is anything for that */
const besideQuestions = (text: string, questions: Reading[]): string =>
  questions.reduce((left, each) => left.replace(each.text, ''), text).trim()

/** Beside an order, only what asks something: "one where he sings" doesn't, and "what?" neither. */
const ASKED =
  /(?:^|[,.;:!?]\s*|\b(?:and|so|but|also|then) )(?:how|what|when|where|why|who|which|is|are|do|does|did|can|will)\b(?!\?)|(?:\S+\s+){2}\S+\?/i

const ASKING = /\b(?:how|what|when|where|why|who|which|whose)\b/i

/** "And the order? The boy first": what has no verb, and goes on, only tells what comes next. */
const isHeading = (question: string, text: string): boolean =>
  !ASKING.test(question) &&
  !text.trim().endsWith(question.trim()) &&
  !wordsWithTagsIn(question).some(({ is }) => is('Verb'))

/** The answers to what the latest message asks or tells beside any plan, in its order. */
export function asidesOf(latest: Latest | undefined, told: Told): Asides {
  if (!latest) return only()
  const { acts, said, missed } = latest
  if (missed) {
    const { there, gone } = REPLIES.missed
    return only(filled(missed.places.length > 0 ? there : gone, told.values))
  }
  // "Is the cheese in there?" may be read as a wish, but changes nothing.
  const isOfNoWish = acts.includes('change') && !latest.isChange && !told.isAnswered
  const isAsking =
    questionsIn(latest).length > 0 ||
    (said.questions?.length ?? 0) > 0 ||
    wantsMoneyBack(said) ||
    (isOfNoWish && learntKindOf(said) !== undefined)
  if (!isAsking) return told.isAnswered ? only() : only(...talkOn(latest, told))
  const all = said.questions?.filter(({ text }) => !isHeading(text, said.text)) ?? [said]
  const questions = told.isPriced ? all.filter(({ text }) => ASKED.test(text)) : all
  return {
    questions,
    state: told.present.state,
    about: told.present.about,
    clipWith: told.clipWith,
    clipsSaying: told.clipsSaying,
    plan: told.plan,
    toldParts: told.toldParts ?? [],
    shownParts: told.shownParts ?? [],
    before: told.before,
    beside: isOnlyAsking(latest) ? besideQuestions(said.text, questions) : '',
    offer: told.offer,
    told: (meant) => {
      const answers = questions.flatMap((question, at) => {
        const asked = meant?.[at] ?? learntKindOf(question)
        if (told.isAnswered && (!asked?.isSure || Object.hasOwn(OF_TOOLS, asked.kind))) return []
        return asked
          ? (asked.said ?? answerTo(asked.kind, question.text, told))
          : REPLIES.answers.unknown
      })
      return [...new Set(answers)]
    },
  }
}
