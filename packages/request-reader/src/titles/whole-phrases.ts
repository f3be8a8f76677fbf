import type { SaidWord } from './told-of-titles.ts'

const listed = (words: string): Set<string> => new Set(words.split(/\s+/))

const FIGURES =
  listed(`one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen
  eighteen nineteen twenty thirty forty fifty sixty seventy eighty ninety hundred thousand`)
/** "A watchmaker always knows the time", of "people think that a watchmaker…", says the opposite. */
const HANGING = listed("that if whether like nobody not never didn't couldn't")
const WORDS_HANGING = 2
/** What follows them belongs to them: "took out books on bees" lacks the one who did. */
const LEADING =
  listed(`the a an my your his our their this every no i he we she they i've i'd we've we'd he'd she'd they'd they've
  don't what how whole old little first last next half`)
const UNFINISHED = new Set([
  ...LEADING,
  ...listed(`and or but to of for with from at as than by into until was were is are be been i'm we're he's she's
    they're it's that's there's that who when where if because not never didn't you her has have can could always only
    just still very like`),
])

/** They belong to what is said before them: "people think that a watchmaker always…" is no title yet. */
const GOING_ON =
  listed(`of it me him them us her are were be been have can do does doesn't don't didn't always never not went said says
  came comes costs stood ago again too else off down back home what how why
  whether`)
/** Behind them, a title may begin with any word; elsewhere in a clause only with those that open a phrase. */
const LINKS = listed('and but so because then now said says')
const OPENING =
  listed(`a an the my our his her their your this these both every all somebody someone something everybody people nobody
  there there's what how why where when whether who if never don't on in at under about mr mrs`)

const SUBJECTS = listed('i he she we they you it my our his her the')

const spoken = ({ bare }: SaidWord): string => bare.toLowerCase().replaceAll('’', "'")

/** Or a number in digits */
const isName = (word: SaidWord): boolean =>
  /^\p{Nd}/u.test(word.bare) || (/^\p{Lu}/u.test(word.bare) && spoken(word).split("'")[0] !== 'i')

/** "Seven Dad built a pool" is about somebody's age. */
const isSubject = (word: SaidWord): boolean => SUBJECTS.has(spoken(word)) || isName(word)

/** Nor does "twelve", of "four hundred and twelve", tell a number that anybody has said. */
export function mayBegin(words: SaidWord[], at: number): boolean {
  const before = words.slice(Math.max(0, at - WORDS_HANGING), at)
  const clause = before.slice(before.findLastIndex(({ isMarked }) => isMarked) + 1).map(spoken)
  const last = clause.at(-1)
  if (last === undefined) return true
  const word = words[at]!
  if (LEADING.has(last) || clause.some((each) => HANGING.has(each)) || word.bare === 'that')
    return false
  if (FIGURES.has(word.bare.split('-')[0]!))
    return last !== 'and' && !FIGURES.has(last) && !words.slice(at + 1, at + 2).some(isSubject)
  return LINKS.has(last) || OPENING.has(spoken(word)) || isName(word)
}

export function mayEnd(words: SaidWord[], last: number): boolean {
  const [word, next] = [words[last]!, words[last + 1]]
  if (next === undefined || word.isMarked) return true
  return !UNFINISHED.has(spoken(word)) && !GOING_ON.has(spoken(next))
}
