import type { SpokenWord } from './spoken-word.ts'

const listed = (words: string): Set<string> => new Set(words.split(/\s+/))

/** English writes these large only where a sentence begins. */
const OPENING_WORDS =
  listed(`a an the this that these those my your our his her its some any all every we you they he she it
  who what which how why when where in on at to for from with without by and or but not no yes is are
  was were do does did can could will would if so as then there here because after before now once
  first next finally today let please thank also maybe everybody nobody`)

/** What begins with these can be a sentence of its own. */
const CLAUSE_OPENERS =
  listed(`i we you they he she it there here this these those that's it's i'm we're you're they're he's she's
  there's let my our his her their your the a an every most what how why who where do does did is are can
  would then now next after inside sometimes last people everybody nobody never please try`)

/** What begins with these leans on what follows. */
const LEANING_WORDS =
  listed(`when if while because since after before as although though until once whenever unless in on at for
  from with without by during inside under over last next today now tomorrow yesterday sometimes honestly
  and but or so then every most one two three to that which who despite instead where what how`)

const LINKS = listed('and but so')
const SHORTEST_CLAUSE = 4
/** Who says fewer words at a time may just as well breathe within a sentence. */
const LONG_RUN = 20
const BREATH_MS = 60

const plain = ({ text }: SpokenWord): string => text.toLowerCase().replace(/[^\p{L}\p{N}']/gu, '')

/** Nothing is written behind it. */
const isOpen = ({ text }: SpokenWord): boolean => /[\p{L}\p{N}]$/u.test(text)

const startsLarge = (word: SpokenWord): boolean =>
  /^\p{Lu}[\p{Ll}'’]*\P{L}?$/u.test(word.text) && OPENING_WORDS.has(plain(word))

/** The words up to each end that was heard, or that shows in how the next word is written. */
function heardRunsOf(words: readonly SpokenWord[]): SpokenWord[][] {
  const runs: SpokenWord[][] = []
  for (const word of words) {
    const last = runs.at(-1)?.at(-1)
    const isEnd = !last || /[.!?…]$/.test(last.text) || (isOpen(last) && startsLarge(word))
    if (isEnd) runs.push([word])
    else runs.at(-1)!.push(word)
  }
  return runs
}

function takesBreath(run: SpokenWord[], index: number): boolean {
  const [word, next] = [run[index]!, run[index + 1]!]
  const leadsOn = LEANING_WORDS.has(plain(word)) || CLAUSE_OPENERS.has(plain(word))
  return run.length >= LONG_RUN && next.start - word.end >= BREATH_MS && !leadsOn
}

/** Parts a run between two clauses that could each stand alone. */
function sentencesIn(run: SpokenWord[]): SpokenWord[][] {
  let [sentenceAt, clauseAt] = [0, 0]
  const standsAlone = (end: number): boolean => {
    const isLinked = clauseAt > sentenceAt && LINKS.has(plain(run[clauseAt]!))
    const opener = run[clauseAt + (isLinked ? 1 : 0)]!
    return end - clauseAt >= SHORTEST_CLAUSE && !LEANING_WORDS.has(plain(opener))
  }
  const opensClause = (at: number): boolean => {
    const following = run.slice(at, at + SHORTEST_CLAUSE - 1)
    const isLong = at + SHORTEST_CLAUSE <= run.length && following.every(isOpen)
    return isLong && CLAUSE_OPENERS.has(plain(run[at]!))
  }
  const sentences: SpokenWord[][] = []
  for (let end = 1; end < run.length; end++) {
    const isWritten = !isOpen(run[end - 1]!)
    const isEnd = (isWritten || takesBreath(run, end - 1)) && standsAlone(end) && opensClause(end)
    if (isEnd) {
      sentences.push(run.slice(sentenceAt, end))
      sentenceAt = end
    }
    if (isEnd || isWritten) clauseAt = end
  }
  return [...sentences, run.slice(sentenceAt)]
}

const begun = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1)

const ended = (text: string): string =>
  /[.!?…]$/.test(text) ? text : `${text.replace(/[,;:]$/, '')}.`

/** Who talks fast is heard without full stops, or with commas in their place. */
export function withSentenceEnds(words: readonly SpokenWord[]): SpokenWord[] {
  const sentences = heardRunsOf(words).flatMap(sentencesIn)
  return sentences.flatMap((sentence, place) =>
    sentence.map((word, index) => {
      const begins = index === 0 && place > 0
      const ends = index === sentence.length - 1 && place < sentences.length - 1
      const text = begins ? begun(word.text) : word.text
      return { ...word, text: ends ? ended(text) : text }
    }),
  )
}
