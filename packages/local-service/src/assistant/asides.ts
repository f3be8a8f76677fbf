import type { Act, Subject } from '../requests/index.ts'
import type { Estimate } from '../runs/estimates.ts'
import { REPLIES } from './replies.ts'
import type { Wish } from './wish.ts'

const { asides } = REPLIES

const HELP =
  /\bwhat (?:else )?(?:can|could) you\b|\bwhat do you do\b|\bhow does (?:this|it) work\b|\bhelp\b/i
const DURATION = /\bhow (?:long(?! (?:can|may|should)\b)|many minutes)\b|\bwhen\b|\bwait\b/i
const THANKS = /\b(?:thanks?|thank ?you|thx|ty|cheers|gracias|merci|grazie|obrigad[oa])\b/i
const OF_VIDEO = /\b(?:say|said|says|was (?:that|it) for|in the video)\b/i
const QUESTION =
  /\?\s*$|^(?:so |and )?(?:where|what|how|why|who|does|do|did|can|is|are)\b|\bdoes (?:that|it|this) work\b/i
/** "Why is professional so much dearer?", "how much is the fast one?", "anything cheaper?" */
const WAY = /\bprofessional\b|\bcheaper\b|\bfast (?:one|way)\b/i
const PRAISE =
  /(?<!\bhave an? )\b(?:lov(?:e|ed|ely|ing)|great|good|nice|perfect|best|brilliant|amazing|awesome|wow|cool|fun(?:ny)?|beautiful|favou?rite|super|ha(?:ha)+|lol)\b|\p{Extended_Pictographic}/iu
const DISLIKE =
  /\b(?:don'?t|do not|didn'?t|did not) (?:really )?like\b|\b(?:not good|boring|terrible|awful|hate|disappoint\p{L}*|not (?:really |quite )?what i)\b/iu
const WRONG_VIDEO = /\bwrong (?:video|film|file|recording|upload)\b/i
const CANCEL =
  /^\W*(?:\w+\W+){0,2}(?:cancel|stop|abort|never ?mind|forget (?:about )?it)\b|\b(?:no|not|don't|enough)\b[^.!?]*\bmore\b/i

/** What people ask of the application itself */
const KNOWN = { ...asides.known, able: REPLIES.help }
const isKnown = (subject: Subject): subject is Subject & keyof typeof KNOWN =>
  Object.hasOwn(KNOWN, subject)

const minutesOf = ({ minutesMin, minutesMax }: Estimate): string => {
  const minutes = Math.max(1, Math.round((minutesMin + minutesMax) / 2))
  return minutes === 1 ? 'a minute' : `${minutes} minutes`
}

const told = (text: string, isDone: boolean): string => {
  if (CANCEL.test(text)) return asides.cancel
  if (THANKS.test(text)) return asides.thanks
  if (DISLIKE.test(text)) return asides.dislike
  if (WRONG_VIDEO.test(text)) return asides.wrongVideo
  if (QUESTION.test(text)) return asides.question
  return isDone && PRAISE.test(text) ? asides.praise : asides.told
}

/** What a plan costs in the way that it has, and in either way. */
export type Offer = { clips: number; estimate: Estimate; ways: Record<Way, Estimate> }
type Way = 'basic' | 'advanced'

const eachIn = ({ clips, estimate }: Offer): string =>
  String(Math.round(estimate.creditsExpected / clips))

function costTold(offer: Offer): string {
  const text = offer.clips > 1 ? asides.cost : asides.costOfOne
  const { creditsExpected } = offer.estimate
  return text.replace('{credits}', String(creditsExpected)).replace('{each}', eachIn(offer))
}

const waysTold = ({ ways: { basic, advanced } }: Offer, text = asides.ways): string =>
  text
    .replace('{fast}', String(basic.creditsExpected))
    .replace('{professional}', String(advanced.creditsExpected))

/** The answers to what the latest message asks or tells beside any plan. */
export function asidesOf(
  { latest, goal, isDone = false }: Pick<Wish, 'latest' | 'goal' | 'isDone'>,
  offer: Offer,
): string[] {
  if (!latest) return []
  const { text, acts, first, later } = latest
  const { subjects = [] } = later?.said ?? first ?? {}
  const isAsking = acts.includes('price') || acts.includes('ask')
  if (subjects.includes('ways') || (isAsking && WAY.test(text))) return [waysTold(offer)]
  const known = subjects.flatMap((each) => (isKnown(each) ? KNOWN[each] : []))
  if (known.length > 0) return known.map((answer) => answer.replace('{each}', eachIn(offer)))
  const isPlanned = goal !== undefined
  const duration = (): string => asides.duration.replace('{length}', minutesOf(offer.estimate))
  const answers: Partial<Record<Act, () => string>> = {
    // "What did he say it would cost?"
    price: () => {
      if (OF_VIDEO.test(text)) return asides.question
      const isOfAny = !isPlanned && offer.clips === 1
      return isOfAny ? waysTold(offer, asides.costOfAny) : costTold(offer)
    },
    place: () => (isDone ? asides.place : asides.placeLater),
    state: () => {
      if (isDone) return asides.finished
      // "Where do I start?"
      return isPlanned || DURATION.test(text) ? duration() : REPLIES.help
    },
    // An open plan is shown once more.
    ...(isDone && { go: () => asides.finished }),
    ask: () => {
      if (HELP.test(text)) return REPLIES.help
      return !isDone && DURATION.test(text) ? duration() : asides.question
    },
    ...(isPlanned && { chat: () => told(text, isDone) }),
  }
  if (acts.length === 0) {
    if (!isPlanned) return []
    return [/\p{Extended_Pictographic}/u.test(text) && isDone ? asides.praise : asides.unclear]
  }
  // Beside a wish or another question, small talk needs no answer.
  const isTalk = (act: Act): boolean => act === 'chat' || act === 'ask'
  const others = acts.filter((act) => !isTalk(act) && act !== 'go')
  const asked = others.length > 0 ? others : acts
  return asked.flatMap((act) => answers[act]?.() ?? [])
}
