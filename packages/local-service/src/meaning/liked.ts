import { storiesOf } from '../choosing/index.ts'

/** Of funny, sad, touching, useful, exciting and inviting stories, how much somebody wants each kind */
type Liking = { words: RegExp; kinds: number[] }

const LIKINGS: Liking[] = [
  {
    words:
      /\b(?:fun|funn(?:y|ier|iest)|hilarious|amusing|comical|witty|entertaining|humou?r\p{L}*|jok\p{L}+|laugh\p{L}*|sill(?:y|ier|iest)|daft(?:er|est)?|ridiculous|absurd|weird|crazy|jokey|embarrass\p{L}*)\b/iu,
    kinds: [1],
  },
  // What is sad at first may be the happiest story in the end.
  {
    words: /\b(?:cheerful|happ(?:y|iest)|upbeat|uplifting|light-?hearted|hopeful)\b/iu,
    kinds: [1, 0, 0.5],
  },
  { words: /\b(?:sad(?:dest)?|cry|tears|tragic|heart-?breaking)\b/iu, kinds: [0, 1] },
  {
    words:
      /\b(?:touching|moving|emotional|heart-?warming|warm|tender|gentle|heartfelt|romantic|sweet\p{L}*|cute|inspir\p{L}+)\b/iu,
    kinds: [0, 0, 1],
  },
  { words: /\b(?:useful|practical|helpful|clever|wise)\b/iu, kinds: [0, 0, 0, 1] },
  { words: /\b(?:dramatic|scar(?:y|iest)|exciting|thrilling)\b/iu, kinds: [0, 0, 0, 0, 1] },
]
const [FUNNY, USEFUL] = [0, 3]

/** Whether a story tells something to make use of; nothing where nobody knows */
export const isUseful = (kinds?: Float32Array): boolean | undefined =>
  kinds?.[USEFUL] === undefined ? undefined : kinds[USEFUL] > 0

const KINDS = ['funny', 'sad', 'touching', 'useful', 'exciting']

/** What is nearly as much so as anything else tells of a story, too. */
const NEARLY = 0.7

/** What a story is most of all, in words by which others of its kind are found: "funny and touching" */
export function kindNamed(kinds: Float32Array): string | undefined {
  const values = KINDS.map((_, at) => kinds[at] ?? 0)
  const most = Math.max(...values)
  const named = KINDS.filter((_, at) => values[at]! >= NEARLY * most)
  return most > 0 ? named.join(' and ') : undefined
}

const USUAL = 2
/** A welcome is mostly told with a joke, but nobody wants to see it. */
const INTEREST_IN_JOKES = 1 / 4
/** There are always some that are liked best, and none of the others is lost. */
const LEAST = 0.1

/** Sentences of a film, each with how much viewers like what it tells */
type Told = { opening: number; interest: number }

/** How well each sentence meets what stories shall be like */
export type Taste = (sentences: Told[], kinds: Float32Array[]) => number[]

const metBy = (likings: Liking[], own: Float32Array): number =>
  likings
    .flatMap(({ kinds }) => kinds.map((share, at) => share * own[at]!))
    .reduce((sum, each) => sum + each, 0) / likings.length

/** How much a story is as somebody says, "touching"; nothing where that names no kind, or nobody knows the story's */
export function likenessTo(like: string, kinds?: Float32Array): number | undefined {
  const likings = LIKINGS.filter(({ words }) => words.test(like))
  return kinds?.length && likings.length > 0 ? metBy(likings, kinds) : undefined
}

/** What somebody likes, by what kind of thing each sentence tells; nothing where no kind is meant */
export function tasteFor(like = ''): Taste | undefined {
  const likings = LIKINGS.filter(({ words }) => words.test(like))
  if (likings.length === 0) return undefined
  const jokes = likings.reduce((sum, own) => sum + own.kinds[FUNNY]!, 0) / likings.length
  return (sentences, kinds) => {
    const met = sentences.map(
      ({ interest }, at) =>
        metBy(likings, kinds[at]!) + jokes * INTEREST_IN_JOKES * interest + USUAL,
    )
    return storiesOf(sentences).flatMap(({ first, last }) => {
      const told = met.slice(first, last + 1)
      const whole = told.reduce((sum, each) => sum + each, 0) / told.length
      // One joke makes no sad story funny.
      return told.map((each) => Math.max(LEAST, (each + whole) / 2))
    })
  }
}
