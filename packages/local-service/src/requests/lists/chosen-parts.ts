import { ORDINALS } from '../words/numbers.ts'
import type { Part, PartList } from './parts.ts'

const PIECE = '(?:chapters?|parts?|sections?|topics?|bits?|clips?|ones?)'
const ONLY = String.raw`(?:only|just|solely|nothing but|please)\s`
const BUT = String.raw`(?:without|no|not|except(?: for)?|but(?: not)?|all but|skip|drop|minus|w\/o|leave out|excluding|ignore)\s`
const escaped = (name: string): string => name.replaceAll(/[.*+?^${}()|[\]\\/]/g, String.raw`\$&`)

/** What a part may be called beside its list: "the noise chapter", "number 2", "the second one" */
function callsOf({ name }: Part, at: number, { length }: Part[]): string {
  const last = at === length - 1 ? ['last'] : []
  const ordinals = [ORDINALS[at], String.raw`${at + 1}(?:st|nd|rd|th)`, ...last].filter(Boolean)
  return [
    ...(name && name.length > 2 ? [escaped(name)] : []),
    String.raw`(?:(?:number|no\.?|nr\.?|${PIECE})\s?|#)${at + 1}`,
    `(?:${ordinals.join('|')})(?=\\s${PIECE}\\b|\\s*(?:$|[,.;!⏎]))`,
  ].join('|')
}

type Chosen = { start: number; end: number; parts: Part[] }

/** Words around a list that name some of its parts: "only noise", "no intro", "of the second chapter" */
function chosenIn({ parts }: PartList, text: string): Chosen | undefined {
  const calls = parts.map(callsOf)
  const any = String.raw`(?:the\s)?(?:${calls.join('|')})(?:\s${PIECE})?`
  const several = String.raw`${any}(?:(?:\s*,\s*|\s*&\s*|\s(?:and|or)\s)+${any})*`
  const found = new RegExp(
    String.raw`(?:(?<out>(?:^|(?<=[\s,(]))${BUT})|(?:^|(?<=[\s,(]))(?:${ONLY}|(?:of|from|about)\s)|(?<=(?:^|⏎)\s*))(?<told>${several})(?=\s*(?:$|[,.;!)⏎]|please|thanks|only|as an?\s))`,
    'iu',
  ).exec(text)
  const { out, told } = found?.groups ?? {}
  if (!found || !told) return undefined
  const isTold = (_: Part, at: number): boolean =>
    new RegExp(String.raw`(?<![\p{L}\p{N}])(?:${calls[at]})(?![\p{L}\p{N}])`, 'iu').test(told)
  return {
    start: found.index,
    end: found.index + found[0].length,
    parts: parts.filter((part, at) => isTold(part, at) !== Boolean(out)),
  }
}

/**
 * What is said around a list of some of its parts chooses among them, and is no wish of its own. These words
 * are blank then.
 */
export function withChosenParts(
  text: string,
  lists: PartList[],
): { text: string; lists: PartList[] } {
  const blank = (words: string): string => words.replaceAll(/[^⏎]/g, ' ')
  const around = lists.reduce(
    (left, { start, end }) => left.slice(0, start) + '⏎'.repeat(end - start) + left.slice(end),
    text,
  )
  const [list] = lists
  const chosen = lists.length === 1 && list!.parts.length > 1 ? chosenIn(list!, around) : undefined
  if (!chosen || chosen.parts.length === 0) return { text, lists }
  const { start, end, parts } = chosen
  return {
    text: text.slice(0, start) + blank(text.slice(start, end)) + text.slice(end),
    lists: [{ ...list!, parts }],
  }
}
