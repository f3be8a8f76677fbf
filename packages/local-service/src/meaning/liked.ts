/** Of funny, sad, touching, useful, exciting and inviting stories, how much somebody wants each kind */
type Liking = { words: RegExp; kinds: number[] }

const LIKINGS: Liking[] = [
  {
    // Whoever wants to laugh wants nobody to die.
    words:
      /\b(?:fun|funn(?:y|ier|iest)|hilarious|amusing|comical|witty|entertaining|humou?r\p{L}*|jok\p{L}+|laugh\p{L}*|silly|ridiculous|absurd|cheerful|happ(?:y|iest))\b/iu,
    kinds: [1, -1],
  },
  { words: /\b(?:sad(?:dest)?|cry|tears|tragic|heart-?breaking)\b/iu, kinds: [0, 1] },
  {
    words:
      /\b(?:touching|moving|emotional|heart-?warming|warm|tender|gentle|heartfelt|romantic|sweet\p{L}*|inspir\p{L}+)\b/iu,
    kinds: [0, 0, 1],
  },
  { words: /\b(?:useful|practical|helpful|clever|wise)\b/iu, kinds: [0, 0, 0, 1] },
  { words: /\b(?:dramatic|scar(?:y|iest)|exciting|thrilling)\b/iu, kinds: [0, 0, 0, 0, 1] },
]
const USEFUL = 3

/** Whether a story tells something to make use of; nothing where nobody knows */
export const isUseful = (kinds?: Float32Array): boolean | undefined =>
  kinds?.[USEFUL] === undefined ? undefined : kinds[USEFUL] > 0

const USUAL = 2
/** There are always some that are liked best, and none of the others is lost. */
const LEAST = 0.1

export type Taste = (kinds: Float32Array) => number

/** How well a sentence meets what stories shall be like, by what kind of thing it tells; nothing where no kind is meant */
export function tasteFor(like = ''): Taste | undefined {
  const likings = LIKINGS.filter(({ words }) => words.test(like))
  if (likings.length === 0) return undefined
  return (own) => {
    const liked = likings.flatMap(({ kinds }) => kinds.map((share, at) => share * own[at]!))
    return Math.max(LEAST, liked.reduce((sum, each) => sum + each, 0) / likings.length + USUAL)
  }
}
