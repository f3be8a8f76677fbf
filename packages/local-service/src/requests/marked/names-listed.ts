import type { MarkedPassage } from '@kavrix/request-reader'

import { wordsWithTagsIn } from '../../english/grammar.ts'
import { tellingStemsIn } from '../../english/words.ts'
import { shapeIn } from '../words/looks.ts'
import { isMood } from '../words/moods.ts'
import { shapeOfUse } from '../words/places.ts'

const ARTICLE = '(?:the|my|our|his|her|their)'
const NAME = String.raw`(?:${ARTICLE} )?(?!${ARTICLE} )[\p{L}'’-]+(?: [\p{L}'’-]+)?`
const JOINT = String.raw`(?:,? (?:and|n|plus|or) |, ?| ?& ?)`
/** All of a list that stands before its last name: "for the hike, the fax and" */
const LISTED = new RegExp(String.raw`\b(?:for|about|on) ((?:${NAME}${JOINT})+)$`, 'iu')
const WHOLE_LIST = new RegExp(
  String.raw`\b(?:for|about|on) (${NAME}(?:${JOINT}${NAME})*)(?=\W*(?:$|[.!?]))`,
  'iu',
)
const JOINTS = new RegExp(JOINT, 'iu')
const ONLY_ARTICLE = new RegExp(`^${ARTICLE}$`, 'i')

/** "The little red fox" */
const MOST_WORDS = 4

const isOfList = ({ mark }: MarkedPassage): boolean => /^(?:wanted|unwanted|results)$/.test(mark)
const endOf = ({ start, text }: MarkedPassage): number => start + text.length
const doMeet = (one: MarkedPassage, other: MarkedPassage): boolean =>
  one.start < endOf(other) && other.start < endOf(one)

/** "For Instagram and my phone" tells where clips are shown, and nothing that they show. */
export function namesStory(name: string): boolean {
  const stems = tellingStemsIn(name)
  // "Hike" and "fax" may be verbs, too.
  const isThing = wordsWithTagsIn(name).every(
    (word) => !word.is('Adverb', 'Expression', 'Pronoun') && (stems.length < 2 || !word.is('Verb')),
  )
  return stems.length > 0 && isThing && !isMood(name) && !(shapeIn(name) ?? shapeOfUse(name))
}

/** The names of a list that begins at a place, each with where it stands */
function namesOf(list: string, from: number, whole: string): { text: string; start: number }[] {
  let end = from
  const names = list.split(JOINTS).filter(Boolean)
  return names.map((text) => {
    const start = whole.indexOf(text, end)
    end = start + text.length
    return { text, start }
  })
}

/** "15 seconds each for the hike and the letter": what a text ends with, also where nothing marks any of it */
export function listIn(text: string): { text: string; start: number }[] {
  const found = WHOLE_LIST.exec(text)
  const [all = '', list = ''] = found ?? []
  const names = found ? namesOf(list, found.index + all.indexOf(list), text) : []
  return names.every((name) => namesStory(name.text)) ? names : []
}

/** An article alone names nothing: what it stands before does. */
function withNoun(each: MarkedPassage, whole: string): MarkedPassage {
  const [noun = ''] = /^ [\p{L}'’-]+/u.exec(whole.slice(endOf(each))) ?? []
  return isOfList(each) && ONLY_ARTICLE.test(each.text) ? { ...each, text: each.text + noun } : each
}

/** "20 seconds each for the hike and the storm": what stands before the last name counts for the same. */
function withNamesBefore(marked: MarkedPassage[], whole: string): MarkedPassage[] {
  const passages = marked.map((each) => withNoun(each, whole))
  const last = passages.findLast(isOfList)
  const [, list = ''] = (last && LISTED.exec(whole.slice(0, last.start))) ?? []
  const names = last
    ? namesOf(list, last.start - list.length, whole).map((name) => ({ ...last, ...name }))
    : []
  if (!names.every(({ text }) => namesStory(text))) return passages
  const added = names.filter((name) => !passages.some((each) => doMeet(each, name)))
  return [...passages, ...added].toSorted((one, other) => one.start - other.start)
}

/** "The speech, nothing else" */
const OF_NONE =
  /^(?:no|not|nothing|nobody|none|any\p{L}*|every\p{L}*|some\p{L}*|all|both|only|just)\b/iu
const ITEM = /[^,;\u23ce.!?]+/gu

/** "Violin, spoon, school class": what stands beside bare names, and is one, is wanted as they are. */
function withBareNames(passages: MarkedPassage[], whole: string): MarkedPassage[] {
  const items = [...whole.matchAll(ITEM)].map(({ 0: words, index }) => {
    const text = words.trim()
    const start = index + words.indexOf(text)
    const marked = passages.find((each) => doMeet(each, { ...each, text, start }))
    return { text, start, marked }
  })
  const added = items.flatMap(({ text, start, marked }, at): MarkedPassage[] => {
    const beside = [items[at - 1], items[at + 1]].find(
      (each) => each?.marked?.mark === 'wanted' && each.marked.text.length === each.text.length,
    )
    const isBare = !OF_NONE.test(text) && text.split(' ').length <= MOST_WORDS && namesStory(text)
    return !marked && isBare && beside ? [{ ...beside.marked!, text, start }] : []
  })
  return [...passages, ...added].toSorted((one, other) => one.start - other.start)
}

/** Of a list, all names count for the same, however few of them are marked. */
export const withWholeList = (marked: MarkedPassage[], whole: string): MarkedPassage[] =>
  withBareNames(withNamesBefore(marked, whole), whole)
