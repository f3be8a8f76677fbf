import { looksIn, shapeIn } from '../../../requests/index.ts'

/** "Keep the baby one", "the first stays", but not "leave the beer out" */
const KEEPING =
  /\b(?:keep|leave)\b(?! (?:[^,.!?]+ )?(?:in\W*$|in the bit|out\b))|\b(?:stays?|staying|remains?)\b/i
/** "Don't touch it", "nothing should be replaced" */
const UNTOUCHED =
  /\b(?:not|never|nothing|don['’]?t)(?: \w+){0,3} (?:touch(?!ing)|chang|replac|swap|remov|delet|remak)\w*|\bno changes?\b/i
const BESIDE = /\b(?:not|n['’]t) (?:in(?: the)? place|instead)(?: of)?\b/i
/** "Bring the baby back", which is only to go */
const BACK = /\b(?:(?:bring|put|get|give|want|have|need)\b(?=.* back\b)|back\b)/i
const FINE =
  /(?:['’]s| is| are| was| were) (?:\w+ )?(?:fine|good|great|perfect|ok(?:ay)?|lovely)\b/i
/** "Not the baby", and nothing else */
const REFUSING = /^\W*(?:(?:and|but|no+|so)\W+)*(?:not|without) (?=(?:the|that|my|number|clip)\b)/i
/** "Only the ghost goes" */
const LEAVING = /\b(?:go(?:es)?|disappears?|vanish(?:es)?)\b/i

const STANDINGS = [
  ['left', BESIDE],
  ['left', UNTOUCHED],
  ['left', KEEPING],
  ['back', BACK],
  ['fine', FINE],
  ['refused', REFUSING],
  ['going', LEAVING],
] as const

const AS_IT_IS =
  /\bas (?:it|they) (?:is|are|was|were)\b|\balone\b|\b(?:that )?i(?:['’]ve| have)(?: got)?\b/i
const ONLY = /\b(?:only|just)\b/i
const NUMBERED = /\b(?:number|clip|nr) \d+/i

/** What a clause says becomes of clips that are there, and the words that name these */
export type Standing = {
  is: (typeof STANDINGS)[number][0]
  name: string
  isOnly: boolean
  /** What comes, comes beside them. */
  isBeside: boolean
}

/** Nothing where a clause says anything else, or wants them in another look */
export function standingIn(clause: string): Standing | undefined {
  const [is] = STANDINGS.find(([, words]) => words.test(clause)) ?? []
  const isOfLook = (shapeIn(clause) ?? looksIn(clause).length) !== undefined
  if (!is || isOfLook) return undefined
  const isOnly = ONLY.test(clause)
  // "Only keep the first" throws the others away.
  if (isOnly && is !== 'going') return undefined
  const left = [...STANDINGS.map(([, words]) => words), AS_IT_IS, ONLY].reduce(
    (text, words) => text.replaceAll(new RegExp(words, 'gi'), ' '),
    clause,
  )
  const [name = left] = NUMBERED.exec(clause) ?? []
  return { is, name, isOnly, isBeside: BESIDE.test(clause) || /replac/i.test(clause) }
}

/** Whether the clause in which something stands says that it stays as it is */
export function isLeftAt(text: string, start: number): boolean {
  const [before = ''] = /[^.!?;,]*$/.exec(text.slice(0, start)) ?? []
  const [behind = ''] = /^[^.!?;,]*/.exec(text.slice(start)) ?? []
  const { is } = standingIn(before + behind) ?? {}
  return is === 'left' || is === 'fine'
}
