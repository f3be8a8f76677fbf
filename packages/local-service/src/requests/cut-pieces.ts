import { tellingStemsIn } from '../english/words.ts'
import { AT_START, BREAK, type CutWant, SAID, WANTS } from './cut-wants.ts'
import { countNamed } from './marked/counts.ts'
import { type ClipShare, shareOfClipIn } from './words/shares-of-clips.ts'
import { namesWhole } from './words/whole-stories.ts'

type Edge = 'start' | 'end'

export type CutPiece = {
  /** What may speak of a sentence, without what orders something */
  words: string
  wants?: CutWant
  /** It goes on with what the piece before it wants. */
  isAlso: boolean
  isOfNewSentence: boolean
  /** It was there before, and is to be there whatever else goes. */
  isKept: boolean
  /** An earlier message has said the same of a plan that is still open. */
  isSaidAgain?: boolean
  /** It orders nothing itself, but a reader takes it for what is to go. */
  isOnlyMarked?: boolean
  /** The edge lies beside what is named, and not at it. */
  beside?: 'before' | 'after'
  /** "With the plank" may tell where it is to start. */
  isAt: boolean
  /** "The next sentence, the one about the fees" is named twice. */
  isAgain: boolean
  /** "Than the fires", "instead of the fires" */
  isInstead: boolean
  /** "The last two sentences", "one more sentence", "one sentence earlier", "the first half" */
  counted?: { at: Edge; count: number; isMore: boolean; isFewer: boolean; share?: ClipShare }
  /** It speaks of the beginning or the end of the clip. */
  near?: Edge
  /** The clip is to begin or end as its story does: "it ends too early" */
  asStory: Edge[]
  /** Clips are thrown out, too. */
  isThrown: boolean
  /** It may speak of what was named before it. */
  isPointing: boolean
  /** "The sentence about the shoes" names no clip, and neither do words that only the film says. */
  isOfSentence: boolean
  isQuoted: boolean
  /** "The interviewer's question" */
  isOfQuestion: boolean
  /** The sentence of the message that it is part of */
  sentence: string
  /** Where it stands, all that a story tells is wanted of its clip: "use the whole story, start to finish". */
  isOfWhole: boolean
  /** It orders another clip: nothing is cut by it, and neither by a question. */
  isNew: boolean
  isAsked: boolean
  start: number
  end: number
}

type Span = { start: number; end: number }

const QUOTE = /["“]([^"”]+)["”]|(?<![\p{L}\p{N}])['‘]((?:[^'’]|['’](?=\p{L}))+)['’](?!\p{L})/gu
/** Stands for each letter of a clip's name */
const NAME = '_'

/** The words within quotation marks */
export const quotedIn = (text: string): Span[] =>
  [...text.matchAll(QUOTE)].map(({ 0: { length }, index }) => ({
    start: index + 1,
    end: index + length - 1,
  }))

const COUNTED =
  /\b(?:(first|opening|last|final|closing|next|previous) )?(?:(\w+) )?(more )?(?:sentence|line)s?\b(?: (later|earlier|sooner|longer))?/i
const OF_START = /\b(?:start|beginning|opening|first (?:half|bit|part))\b/i
const OF_END = /\b(?:end|endings?|punch ?lines?|last (?:half|bit|part))\b/i
const OF_IT = /\b(?:start|beginning|opening|end|ending|punch ?line) (?:of|in) /i
const ENDING = /\b(?:endings?|punch ?lines?)\b/i
const KEPT =
  /\b(?:keep|stays?|remain|leave)\b|(?:\bnot?|n['’]?t|\bnever)\b(?: \w+)? (?:cut|lose)\b|\bwithout (?:cutting|losing)\b/i
/** "It starts too late", "it stops in the middle", "from the beginning" */
const AS_STORY = {
  start:
    /\b(?:start|begin)s?\b.*\b(?:too late|earlier|sooner|halfway|middle)\b|\bfrom the (?:very )?(?:beginning|start)\b/i,
  end: /\b(?:end|stop|finish|break|cut)(?:s|es)?\b.*\b(?:too (?:early|soon)|later|halfway|middle|abrupt\w*)\b|\bto the (?:very )?end\b/i,
}
const POINTING = /\b(?:it|that|those|them|this|these|he|him|she|her|they)\b/i
/** "The end about the band is not needed for my sister" */
const NOT_NEEDED = /^\s*not (?:needed|necessary|wanted|important|relevant|in (?:it|there))\b/i
const OF_SENTENCE =
  /\b(?:sentences?|lines?|bits?|parts?|stuff|words?|moments?|things?|where|when)\b/i

/** "Leave the clip out" cuts nothing out of it. */
const OF_CLIP = /(?<!\b(?:of|from|in) )\b(?:the|this|that|whole|entire) (?:clip|video)s?\b/i

/** What orders something, or tells what kind of thing is named: no sentence is known by it. */
const ORDERING =
  /\b(?:(?:start|begin|open|end|stop|finish)(?:s|es|ing)?|cut(?:s|ting)?|tak(?:en?|ing)|took|put(?:s|ting)?|leav(?:e|es|ing)|left|drop(?:s|ped|ping)?|lo{1,2}s(?:e|ing)|lost|keep(?:s|ing)?|kept|add(?:ed|ing)?|remov\w*|delet\w*|skip\w*|trim\w*|bring|restore|includ\w*|have|has|had|got|get|need\w*|want\w*|like|go|goes|going|(?:do|does|did|is|was|are|has|have|had|wo|would|ca|could|should)n?['’]?t|(?:it|that|there|he|she|here|what|who)['’]?s|new|any|come|stay(?:s|ing)?|throw|make|makes|say(?:s|ing)?|tell(?:s|ing)?|talks?|speaks?|mention\w*|(?:do )?you think|hear|watch|see|show|be|sense|use|rather|instead|please|pls|thanks?|sentences?|bits?|parts?|lines?|points?|moments?|stuff|things?|words?|stor(?:y|ies)|clips?|ones?|videos?|whole|place|missing|gone|forgot(?:ten)?|u|ur|still|just|only|again|also|too|back|first|last|next|more|everything|endings?|punch ?lines?|beginning|opening|about|really|maybe|now|then|good|great|perfect|lovely|well|yes|(?:i|we) (?:ask|mean|meant|said|say|think|want)(?:ed)?|ok|no|not|before|after|until|till?|from|up|far|w|with|without|later|earlier|sooner|longer|shorter)\b/gi

const sharedAs = (share: ClipShare): CutPiece['counted'] => {
  return { at: share.to < 1 ? 'start' : 'end', count: 0, isMore: false, isFewer: false, share }
}

function countedIn(text: string, wants?: CutWant, near?: Edge): CutPiece['counted'] {
  const [words, place = '', number = '', more, step = ''] = COUNTED.exec(text) ?? []
  const isOfEdge = wants === 'start' || wants === 'end'
  if (!words || (!more && !step && (!place || isOfEdge))) {
    // "Keep the end", "it needs its punchline"
    const isOfNear =
      near &&
      ((wants === 'in' && (KEPT.test(text) || ENDING.test(text))) ||
        // "The end of the first one can go"
        (wants === 'out' && OF_IT.test(text)))
    return isOfNear ? { at: near, count: 1, isMore: false, isFewer: false } : undefined
  }
  const isStart = /first|opening|previous/i.test(place) || wants === 'start'
  const isFewer = (isStart ? /later/i : /earlier|sooner/i).test(step)
  const isMore = !isFewer && (more !== undefined || step !== '' || /next|previous/i.test(place))
  return { at: isStart ? 'start' : 'end', count: countNamed(number) ?? 1, isMore, isFewer }
}

function pieceIn(text: string, shown: string, { start, end }: Span) {
  const plain = shown.slice(start, end)
  const cleared = plain
    .replaceAll(NAME, ' ')
    .replaceAll(ORDERING, (word) => ' '.repeat(word.length))
  // "From the storm to the loaf" is told by both.
  const [sentence = ''] = /^[^.?!;\n]*/.exec(shown.slice(start)) ?? []
  const isStart = AT_START.test(sentence)
  // Behind a quote, "the second half" is that of a sentence.
  const share = shown.slice(0, start).includes(SAID) ? undefined : shareOfClipIn(plain)
  const ordered = isStart ? 'start' : WANTS.find(([, words]) => words.test(plain))?.[0]
  // "The first half is enough", but "the second half back in"
  const isOnly = share && ordered !== 'out' && ordered !== 'lacking' && !AGAIN.test(plain)
  const wants = isOnly ? 'only' : ordered
  const near: Edge | undefined = OF_END.test(plain)
    ? 'end'
    : OF_START.test(plain)
      ? 'start'
      : undefined
  const edges: Edge[] = ['start', 'end']
  const [, beside] = /^\s*(before|after)\b/i.exec(plain) ?? []
  const words = cleared.replaceAll(SAID, (_, at: number) => text[start + at]!).trim()
  return {
    words,
    wants: beside || (wants === 'out' && OF_CLIP.test(plain)) ? undefined : wants,
    beside: beside?.toLowerCase() as CutPiece['beside'],
    isKept: wants === 'in' && KEPT.test(plain),
    isAt: /^[\s_]*(?:with|at|on|from|when|where)\b/i.test(plain),
    isAgain: /^[\s_]*(?:with )?the one\b/i.test(plain),
    isInstead: /^\s*(?:than|instead of)\b/i.test(plain),
    counted: share ? sharedAs(share) : countedIn(plain, wants, near),
    near,
    asStory: edges.filter(
      (edge) => AS_STORY[edge].test(plain) || (wants === 'lacking' && near === edge),
    ),
    isThrown: /\b(?:go|delete|remove|drop|throw|bin|scrap)\b/i.test(plain),
    isPointing:
      NOT_NEEDED.test(plain) || (POINTING.test(plain) && tellingStemsIn(words).length === 0),
    isOfSentence: OF_SENTENCE.test(plain),
    isQuoted: plain.includes(SAID),
    isOfQuestion: /\bquestions?\b/i.test(plain),
    start: start + plain.search(/\S/),
    end,
  }
}

/** What was there before comes beside all else. */
const AGAIN = /\b(?:add|back|again|restore|too|also|as well)\b/i

/** A question changes nothing, but "could that go in?" and "where is the rest?" order something. */
const ASKING =
  /^(?!.*\b(?:can|could|would|may|might|please|pls)\b)(?!.*(?:\b(?:missing|gone|lost|not in|where['’]?s?)\b|n['’]?t\b))[^]*\?$/i
const ASKED = /^\W*(?:will|does|do|did|is|are|was|were|what|which|how|who|when)\b[^.!]*\?/i

/** "One more clip, until she falls in" cuts none that is there. */
const NEW =
  /(?<!\b(?:no|not|without|don['’]?t (?:want|need)) (?:any |an? )?)\b(?:(?:another|new|further|extra) (?:\w+ )?(?:one|clip|video)s?|(?:one|two|three|four|five|\d+|some) more|an? (?:\w+ )?clips?)\b(?! (?:sentence|line|thing|wish|request|change|favour|favor|question|point|idea|time)(?:e?s)?\b)/i

type Read = Omit<CutPiece, 'sentence' | 'isOfWhole' | 'isNew' | 'isAsked'>

/** With the sentences that they are parts of: whatever comes behind a new clip is about that one. */
function inSentences(text: string, pieces: Read[], names: Span[]): CutPiece[] {
  const plain = covered(text, quotedIn(text), SAID)
  const firsts = pieces.filter(({ isOfNewSentence }) => isOfNewSentence)
  return pieces.map((piece) => {
    const at = firsts.findLastIndex(({ start }) => start <= piece.start)
    const { start } = firsts[at]!
    const end = firsts[at + 1]?.start ?? text.length
    const sentence = text.slice(start, end).trim()
    // What is said of one clip holds for no other one.
    const name = names.findLast((each) => each.start >= start && each.start < piece.end)
    const next = names.find((each) => each.start >= piece.end && each.start < end)
    const isOfWhole = namesWhole(plain.slice(name?.start ?? start, next?.start ?? end))
    const isNew = NEW.test(text.slice(start, piece.end))
    return {
      ...piece,
      sentence,
      isOfWhole,
      isNew,
      isAsked: ASKING.test(sentence) || ASKED.test(sentence),
    }
  })
}

const covered = (text: string, spans: Span[], letter: string): string =>
  spans.reduce(
    (left, { start, end }) => left.slice(0, start) + letter.repeat(end - start) + left.slice(end),
    text,
  )

export const isEdge = (wants?: CutWant): boolean => wants === 'start' || wants === 'end'

type Told = { before: string; own: string; isAlso: boolean }

/** What a piece wants behind others: it may go on with what they have ordered. */
function wantsBehind(
  pieces: Read[],
  piece: ReturnType<typeof pieceIn>,
  { before, own, isAlso }: Told,
) {
  const last = pieces.at(-1)?.wants
  // "From the storm to the loaf"
  if (last === 'start' && /^\s*to\b/i.test(own)) return 'end'
  // "This one should end with the bucket, and at the loaf"
  if (isAlso && piece.isAt && isEdge(last)) return last
  // "The first should end with the bucket, the second with the loaf. And the third after the storm"
  const isOfName = before.trimEnd().endsWith(NAME) || own.trimStart().startsWith(NAME)
  const ordered = pieces.findLast(({ wants }) => wants)?.wants
  if (isOfName && (piece.isAt || piece.beside) && isEdge(ordered)) return ordered
  // "Drop his question, so that it opens on her" wants nothing else.
  const isOutcome = /\bso (?:that )?(?:it|they)\s*$/i.test(before)
  if (isOutcome && isEdge(piece.wants) && ordered === 'out') return undefined
  // "It starts without his question now"
  const isTold = /\b(?:starts|begins|ends|stops|is|are|was|came|comes)\s*$/i.test(before)
  return piece.wants === 'out' && isTold ? 'lacking' : piece.wants
}

/**
 * The pieces of a message that may each speak of a sentence, with what they want of it. Nothing is read in
 * what it quotes or says as the film does, and nothing looked for in the names of clips.
 */
export function cutPiecesIn(text: string, said: Span[], names: Span[]): CutPiece[] {
  // "At the end" is said in many films.
  const isTelling = ({ start, end }: Span): boolean =>
    tellingStemsIn(text.slice(start, end).replaceAll(ORDERING, ' ')).length > 0
  const quoted = quotedIn(text)
  const isQuoted = ({ start, end }: Span): boolean =>
    quoted.some((quote) => quote.start < end && quote.end > start)
  const quotes = [...quoted, ...said.filter((each) => !isQuoted(each) && isTelling(each))]
  const shown = covered(covered(text, quotes, SAID), names, NAME)
  const pieces: Read[] = []
  let [start, isAlso, isOfNewSentence] = [0, false, true]
  const close = (end: number): void => {
    if (!shown.slice(start, end).trim()) return
    const piece = pieceIn(text, shown, { start, end })
    const told = { before: shown.slice(0, start), own: shown.slice(start, end), isAlso }
    const wants = wantsBehind(pieces, piece, told)
    pieces.push({ ...piece, wants, isAlso, isOfNewSentence })
    ;[isAlso, isOfNewSentence] = [false, false]
  }
  for (const { 0: words, index, groups = {} } of shown.matchAll(BREAK)) {
    close(index)
    start = index + words.length
    isAlso ||= groups.and !== undefined
    isOfNewSentence ||= groups.stop !== undefined
  }
  close(text.length)
  return inSentences(text, pieces, names)
}
