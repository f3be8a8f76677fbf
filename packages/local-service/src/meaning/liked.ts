/** Of funny, sad, touching, useful, exciting and inviting stories, how much somebody wants each kind */
type Liking = { words: RegExp; kinds: number[] }

const LIKINGS: Liking[] = [
  {
    // Whoever wants to laugh wants nobody to die.
    words: /\b(?:fun|hilarious|humou?r|jok|laugh|silly|ridicul|absurd|cheerful|happ)/i,
    kinds: [1, -1],
  },
  { words: /\b(?:sad|cry|cried|tears|depress|tragic)/i, kinds: [0, 1] },
  { words: /\b(?:touch|moving|emotion|heart|warm|romantic|sweet|inspir|hope)/i, kinds: [0, 0, 1] },
  { words: /\b(?:useful|practical|helpful|clever|wise)/i, kinds: [0, 0, 0, 1] },
  { words: /\b(?:dramatic|scary|exciting)/i, kinds: [0, 0, 0, 0, 1] },
]
const USUAL = 2
/** There are always some that are liked best, and none of the others is lost. */
const LEAST = 0.1

/** How well each sentence meets what stories shall be like, by what kind of thing it tells; nothing where no kind is meant */
export function likingOf(like: string, kinds: Float32Array[]): number[] | undefined {
  const liking = LIKINGS.find(({ words }) => words.test(like))
  return (
    liking &&
    kinds.map((own) =>
      Math.max(
        LEAST,
        liking.kinds.reduce((sum, share, at) => sum + share * own[at]!, USUAL),
      ),
    )
  )
}
