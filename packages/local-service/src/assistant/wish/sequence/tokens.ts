import { CLIP, type Cue, CUES, ENDING, ORDINALS } from './cues.ts'

export type Token =
  | { is: Cue; text: string }
  /**
   * "Number 2": the clip that stands there, or with `isOfPlace` where another one is to stand. "2nd place" may be either,
   * and "2." comes before what it numbers.
   */
  | { is: 'number'; text: string; isOfPlace: boolean; isSlot: boolean; isNumbering: boolean }
  /** They may name clips. */
  | { is: 'words'; text: string }

const SCANNED = CUES.map(([is, source]) => ({ is, pattern: new RegExp(source, 'iuy') }))

const COUNT = String.raw`1?\d|two|three|four|five|six|seven|eight|nine|ten`
/** But not "2 more" and "16:9" */
const ALONE = String.raw`\b(?! ?(?:s|secs?|seconds?|min\w*|x|%|×|more|stories|clips|videos|others?|of|new)\b|[:.]\d)`
const CALLED = `(?<noun>numbers?|no\\.?|nr\\.?|clips?|videos?|#|place|position|spot|slot) ?(?:one|${COUNT})`
const DIGITS = String.raw`(?<![\d:.]|\b(?:of|from|in|about|the|all|these|those|only|just|both) )1?\d|1?\d(?:st|nd|rd|th)`
const IN_WORDS = `(?<!\\ba )(?:${ORDINALS.join('|')})(?= (?:place|position|spot|slot|one|clip)\\b|${ENDING}| (?:is|should))`
const NUMBERING = String.raw`[.):=](?= )| (?:is|should be)(?= (?!(?:first|last|number|called|named|titled|to|too|so|not|a|better)\b|\d))`
const NUMBER = new RegExp(
  `(?<at>(?:(?:to|at|in|on|into|as|is|be|=) )*)(?:the )?(?:${CALLED}|${DIGITS}|${IN_WORDS})${ALONE}(?: (?:(?<slot>place|position|spot|slot)|${CLIP})\\b)?(?<numbering>${NUMBERING})?`,
  'iuy',
)
/** "The first two", "last 3", "those two" */
const COUNTED = new RegExp(
  String.raw`(?:(?:the |my |our )?(?:first|last|top|bottom|other)|th[eo]se) (?:${COUNT}|few)(?: (?:ones|clips|videos))?${ALONE}`,
  'iuy',
)
const QUOTED = /"[^"]+"|(?<![\p{L}\p{N}])['‘](?:[^'’]|['’](?=\p{L}))+['’](?![\p{L}\p{N}])/uy
const WORD = /[^\s,;:()/"]+/uy

function tokenAt(text: string, at: number): Token {
  const found = (pattern: RegExp): RegExpExecArray | null => {
    pattern.lastIndex = at
    return pattern.exec(text)
  }
  const [name] = found(QUOTED) ?? found(COUNTED) ?? []
  if (name) return { is: 'words', text: name }
  const number = found(NUMBER)
  if (number) {
    const { at: placing, noun = '', slot, numbering } = number.groups!
    const isOfPlace = placing !== '' || /^(?:place|position|spot|slot)$/i.test(noun)
    const isSlot = slot !== undefined
    return {
      is: 'number',
      text: number[0],
      isOfPlace,
      isSlot,
      isNumbering: numbering !== undefined,
    }
  }
  for (const { is, pattern } of SCANNED) {
    const [words] = found(pattern) ?? []
    if (words) return { is, text: words }
  }
  return { is: 'words', text: found(WORD)?.[0] ?? text[at]! }
}

/** Whether a text may tell an order, however it names clips */
export const tellsOrder = (text: string): boolean =>
  tokensIn(text).some((token) =>
    token.is === 'number'
      ? token.isOfPlace || token.isNumbering || /^\p{L}+$/u.test(token.text)
      : !/^(?:words|comma|and|next|rest)$/.test(token.is),
  )

/** "The others in between", but not "the rest goes" */
export const isOfRest = (text: string): boolean =>
  !/\bgo(?:es)?\b/i.test(text) &&
  tokensIn(text.replace(/[.!?]+\s*$/, '')).every(({ is }) => /^(?:rest|comma|and|next)$/.test(is))

/** "1. the goat 2. the hail" */
export const numbersPlaces = (text: string): boolean =>
  tokensIn(text).some((token) => token.is === 'number' && token.isNumbering)

/** A text cut into what it says of an order, and what may name clips between that */
export function tokensIn(text: string): Token[] {
  const tokens: Token[] = []
  let at = 0
  while (at < text.length) {
    const [space = ''] = /^\s*/.exec(text.slice(at))!
    at += space.length
    if (at >= text.length) break
    const token = tokenAt(text, at)
    at += token.text.length
    const last = tokens.at(-1)
    if (
      token.is === 'words' &&
      last?.is === 'words' &&
      !/^["'‘]|["'’]$/.test(last.text + token.text)
    )
      last.text += ` ${token.text}`
    else tokens.push(token)
  }
  return tokens
}
