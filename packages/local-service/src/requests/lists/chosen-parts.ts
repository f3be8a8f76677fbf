import { NUMBER_WORDS, tellingStemsIn } from '../../english/words.ts'
import { ORDINALS } from '../words/numbers.ts'
import type { PartList } from './parts.ts'

const PIECE = '(?:chapters?|parts?|sections?|topics?|bits?|clips?|ones?|stor(?:y|ies))'
const WANT = String.raw`(?:(?:need|want|like|take|use|do|make|keep)\s)`
const ONLY = String.raw`(?:(?:only|just|solely|nothing but|please)\s${WANT}?|${WANT})(?:the ones? (?:with|about)\s)?`
const BUT = String.raw`(?:without|no|not|except(?: for)?|but(?: not)?|all but|skip|drop|minus|w\/o|leave out|excluding|ignore)\s`
const escaped = (name: string): string => name.replaceAll(/[.*+?^${}()|[\]\\/]/g, String.raw`\$&`)

/** Words that only one of several names has: "the treasurer", of "treasurer cries" */
function ownWordsOf(name: string, names: string[]): string[] {
  const others = names.filter((each) => each !== name).flatMap(tellingStemsIn)
  const words = name.match(/\p{L}{4,}/gu) ?? []
  return words.filter((word) => tellingStemsIn(word).some((stem) => !others.includes(stem)))
}

/** What an item of a list may be called beside it: "the noise chapter", "number 2", "the second one" */
function callsOf(name: string, at: number, names: string[]): string {
  const last = at === names.length - 1 ? ['last'] : []
  const ordinals = [ORDINALS[at], String.raw`${at + 1}(?:st|nd|rd|th)`, ...last].filter(Boolean)
  return [
    ...(name.length > 2 ? [escaped(name), ...ownWordsOf(name, names)] : []),
    String.raw`(?:(?:numbers?|no\.?|nr\.?|${PIECE})\s?|#)${at + 1}`,
    String.raw`(?<=(?:\d|^|⏎)(?:\s*(?:,|&|and)\s*|\s*))${at + 1}(?=\s*(?:,|&|and)\s*\d|\s*(?:$|[.!⏎]|only|please))`,
    `(?:${ordinals.join('|')})(?=\\s${PIECE}\\b|\\s*(?:$|[,.;!⏎]))`,
  ].join('|')
}

const END = String.raw`(?=\s*(?:$|[,.;!)⏎]|please|thanks|only|as an?\s))`
const EDGE = new RegExp(
  String.raw`(?<=(?:^|⏎|\b(?:only|just))\s*)(?:the )?(?<edge>first|last) (?<many>\d|${NUMBER_WORDS.join('|')})(?:\s${PIECE})?${END}`,
  'iu',
)

type Chosen = { start: number; end: number; isChosen: (at: number) => boolean }

/** Words around a list that name some of its items: "only noise", "no intro", "of the second chapter" */
export function chosenIn(names: string[], text: string): Chosen | undefined {
  const edge = EDGE.exec(text)
  if (edge) {
    const { many = '' } = edge.groups!
    const count = Number(many) || NUMBER_WORDS.indexOf(many.toLowerCase())
    const isFirst = /first/i.test(edge[0])
    const isChosen = (at: number): boolean => (isFirst ? at < count : at >= names.length - count)
    return { start: edge.index, end: edge.index + edge[0].length, isChosen }
  }
  const calls = names.map(callsOf)
  const any = String.raw`(?:the\s)?(?:${calls.join('|')})(?:\s${PIECE})?`
  const several = String.raw`${any}(?:(?:\s*,\s*|\s*&\s*|\s(?:and|or)\s)+${any})*`
  const found = new RegExp(
    String.raw`(?:(?<out>(?:^|(?<=[\s,(]))${BUT})|(?:^|(?<=[\s,(]))(?:${ONLY}|(?<!\b\d+ )(?:of|from|about)\s)|(?<=(?:^|⏎)\s*))(?<told>${several})${END}`,
    'iu',
  ).exec(text)
  const { out, told } = found?.groups ?? {}
  if (!found || !told) return undefined
  const isTold = (at: number): boolean =>
    new RegExp(String.raw`(?<![\p{L}\p{N}])(?:${calls[at]})(?![\p{L}\p{N}])`, 'iu').test(told)
  return {
    start: found.index,
    end: found.index + found[0].length,
    isChosen: (at) => isTold(at) !== Boolean(out),
  }
}

const blank = (words: string): string => words.replaceAll(/[^⏎]/g, ' ')
const without = (text: string, start: number, end: number, left = blank): string =>
  text.slice(0, start) + left(text.slice(start, end)) + text.slice(end)
const asBorder = ({ length }: string): string => '⏎'.repeat(length)

type Listed = { text: string; lists: PartList[] }

/**
 * What is said around a list of some of its parts chooses among them, and is no wish of its own. These words
 * are blank then.
 */
export function withChosenParts(text: string, lists: PartList[]): Listed {
  const [list] = lists
  if (!list || lists.length > 1 || list.parts.length < 2) return { text, lists }
  const names = list.parts.map(({ name = '' }) => name)
  // "Take the costs:" above a table, but not "clip 2: 1:04 to 1:24"
  const isTable = text.slice(list.start, list.end).includes('⏎')
  const around = without(text, isTable ? list.start : 0, list.end, asBorder)
  const chosen = chosenIn(names, isTable ? around.replaceAll(/:(?=\s*⏎)/g, '.') : around)
  const parts = list.parts.filter((_, at) => chosen?.isChosen(at))
  if (!chosen || parts.length === 0) return { text, lists }
  return { text: without(text, chosen.start, chosen.end), lists: [{ ...list, parts }] }
}

const ITEM = /(?<=(?:^|⏎)\s*- )[^⏎]*[^⏎\s]/g

/** The same of a list of subjects: those that are not chosen are blank, too. */
export function withChosenSubjects(text: string): string {
  const items = [...text.matchAll(ITEM)].map(({ 0: name, index }) => {
    return { name, start: index, end: index + name.length }
  })
  if (items.length < 2) return text
  const around = items.reduce(
    (left, { start, end }) => without(left, start - 2, end, asBorder),
    text,
  )
  const names = items.map(({ name }) => name)
  const chosen = chosenIn(names, around)
  const gone = items.filter((_, at) => !chosen?.isChosen(at))
  if (!chosen || gone.length === items.length) return text
  return gone.reduce(
    (left, { start, end }) => without(left, start - 2, end),
    without(text, chosen.start, chosen.end),
  )
}
