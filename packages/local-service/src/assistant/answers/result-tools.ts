import { type MarkedPassage, readingOf, type Subject } from '../../requests/index.ts'
import type { WordsSeen } from '../films/words-seen.ts'
import { filled, REPLIES } from '../replies.ts'
import { newestOf } from '../wish/clips-spoken-of/present.ts'
import { isOfClip } from '../wish/marked.ts'
import { placesNamed } from '../wish/named-clips/named-clips.ts'
import { isOfTools, type Latest, type Wish } from '../wish/wish.ts'
import { hasToolFor } from './clip-tools.ts'

const QUOTE = /(?<!\w)['‘"“]([^'’"”]+)['’"”](?!\w)/g
/** "With German subtitles" */
const OF_LANGUAGE =
  /\b(?:translat\w*|languages?|english|german|french|spanish|italian|dutch|portuguese|polish|turkish|arabic|chinese|japanese|russian|swedish|danish|norwegian)\b/i
const OF_TEXTS = new Set<Subject>(['captions', 'title', 'words'])

/** Whoever quotes what is said wants that in or out, and no other text on the picture. */
function subjectsMeant({ said }: Latest, told: Subject[], { isSaid }: WordsSeen): Subject[] {
  const isOfWords = [...said.text.matchAll(QUOTE)].some(([, quote]) => isSaid(quote!))
  return isOfWords ? told.map((each) => (OF_TEXTS.has(each) ? 'cut' : each)) : told
}

/** What a message is about beside its plan; who only names a clip wants it cut differently. */
function subjectsOf(latest: Latest, isTooled: boolean, hasPlan: boolean): Subject[] {
  const { subjects, passages } = latest.said
  const has = (mark: MarkedPassage['mark']): boolean => passages.some((each) => each.mark === mark)
  // "Delete the second one and make another": a plan takes out by itself what is to go.
  const isSaid = (each: Subject): boolean => each === 'delete' && hasPlan
  const told = subjects.filter((each) => Object.hasOwn(REPLIES.tools, each) && !isSaid(each))
  // "Why did you choose the second one?"
  const isAsked = latest.acts.every((act) => ['ask', 'price', 'place', 'state'].includes(act))
  // "Great!", right after an answer that has named a clip
  const isTalk = passages.length === 0 && latest.acts.every((act) => act === 'chat')
  const isOfNothing = has('other') || isAsked || isTalk
  return isTooled && told.length === 0 && !isOfNothing ? ['cut'] : told
}

const BY_HAND = new Set<Subject>(['captions', 'title', 'given', 'sound', 'frame'])

/** What a single order wants done to finished clips that has a tool of its own: "bigger writing on the first one" */
export const toolsOrderedIn = (order: string): Subject[] =>
  readingOf(order, { state: 'made', form: 'clips', count: 2 }).subjects.filter((each) =>
    BY_HAND.has(each),
  )

/** The clips that an order names, as they are called, or any */
function resultsNamed(order: string, titles: string[]): string {
  const { passages } = readingOf(order, { state: 'made', form: 'clips', count: titles.length })
  const places = passages
    .filter(isOfClip)
    .flatMap(({ text }) => placesNamed(text, { titles }))
    .map((at) => `“${titles[at]}”`)
  return new Intl.ListFormat('en').format([...new Set(places)]) || REPLIES.anyResult
}

/** What a plan leaves of a message because it is done by hand, with where */
function toolsBeside({ latest, before }: Wish): Map<Subject, string> {
  const texts: Partial<Record<string, string>> = REPLIES.tools
  return new Map(
    latest!.undone?.flatMap((order) =>
      toolsOrderedIn(order).map((each): [Subject, string] => {
        const result = resultsNamed(order, before?.results?.titles ?? [])
        return [each, filled(texts[each]!, { result })]
      }),
    ),
  )
}

/** Where somebody does by hand what no plan does. */
export function toolAnswersTo(wish: Wish, isFilmedUpright: boolean, seen: WordsSeen): string[] {
  const { latest, isDone = false, results } = wish
  if (!latest || latest.isOfUnknown || wish.isArranged) return []
  const { said, spoken } = latest
  const isTooled = isOfTools(latest, isDone)
  const beside = toolsBeside(wish)
  const own = subjectsMeant(
    latest,
    subjectsOf(latest, isTooled, wish.clips !== undefined),
    seen,
  ).filter((each) => !beside.has(each))
  // "The prayer should be in there", of a finished whole video that lacks it
  const isMissed =
    isDone && wish.goal === 'EDIT' && said.passages.some(({ mark }) => mark === 'wanted')
  const subjects: Subject[] = own.length === 0 && isMissed ? ['slow'] : own
  const table: Partial<Record<string, string>> = isDone ? REPLIES.tools : REPLIES.planned
  const texts = subjects.flatMap((each) => {
    // Several clips stand in whatever order somebody tells; what is said in one has that of the film.
    const several = isDone ? results?.titles : wish.shows
    if (each === 'sequence' && wish.goal !== 'EDIT' && (several?.length ?? 0) > 1)
      return REPLIES.planned.ordered
    // Captions are there in any case.
    const hasTool = (each === 'given' && !isDone) || hasToolFor(each, wish, isFilmedUpright)
    const text = table[each] && table[hasTool ? each : 'editor']
    const isOfLanguage = each === 'captions' && OF_LANGUAGE.test(said.text)
    return text ? [text, ...(isOfLanguage ? [REPLIES.translation] : [])] : []
  })
  if (!isDone) {
    // "Make the one about Nero first"
    const isOfSome = (spoken.isOfSome || said.ofSome) && !latest.isChange
    const told = [...beside.values(), ...texts]
    return isOfSome && told.length === 0 && !wish.shows ? [REPLIES.asides.notChosen] : told
  }
  const isPlanned = latest.isChange || said.looks.aspect !== undefined
  const isDeleted = wish.made?.some((id) => !results?.projectIds.includes(id))
  if (said.subjects.includes('back'))
    return isPlanned ? [] : [isDeleted ? REPLIES.asides.deleted : REPLIES.answers.back]
  const { titles = [] } = results ?? {}
  // "It" is what came last.
  const places = spoken.places.length > 0 ? spoken.places : newestOf(wish)
  // "Swap the second one, and bigger captions": it goes, and what is done by hand is for the others.
  const isGoing = latest.acts.includes('others')
  const named = (titles.length === 1 ? [0] : isGoing ? [] : places).flatMap(
    (at) => titles[at] ?? [],
  )
  const told = new Intl.ListFormat('en').format(named.map((title) => `“${title}”`))
  return [...new Set([...beside.values(), ...texts])].map((text) =>
    text.replace('{result}', () => told || REPLIES.anyResult),
  )
}
