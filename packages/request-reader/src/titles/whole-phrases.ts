import type { SaidWord } from './sentence.ts'

const listed = (words: string): Set<string> => new Set(words.split(/\s+/))

const FIGURES =
  listed(`one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen
  eighteen nineteen twenty thirty forty fifty sixty seventy eighty ninety hundred thousand`)
/** "A watchmaker always knows the time", of "people think that a watchmaker…", says the opposite. */
const HANGING = listed("that if whether like nobody not never didn't couldn't")
const WORDS_HANGING = 2
/** What follows them belongs to them. */
const UNFINISHED =
  listed(`the a an my your his our their this every no i he we she they i've i'd we've we'd he'd she'd they'd they've
  don't what how whole old little first last next half and or but to of for with from at as than by into until was were
  is are be been i'm we're he's she's they're it's that's there's that who when where if because not never didn't you her
  has have can could always only just still very like`)

/** They belong to what is said before them: "people think that a watchmaker always…" is no title yet. */
const GOING_ON =
  listed(`of it me him them us her is was are were be been have can do does doesn't don't didn't always never not went said says
  came comes costs stood ago again too else off down back home what how why
  whether that who which whose`)
/** Behind them, another clause begins. */
const LINKS = listed('and but so because then now said says')
/** Within a clause, a title begins only with a thing, or with what somebody asks: "how to get red wine out". */
const NAMED = listed('a an the my our his her their your')
const ASKING = listed('how why what')
/** Whatever follows them is only a part of what is named. */
const JOINED =
  listed(`of in on at by for with from to inside under near into behind over than as all when if where or until after
  before while since`)

/** They make a clause of what stands before them. */
const FINITE =
  listed(`is isn't are aren't was wasn't were weren't has hasn't have had hadn't do does doesn't don't did didn't can
  can't could couldn't will won't would wouldn't thinks loves hates wants knows says said went came got gave took made
  found told asked saw kept left lost broke wrote built bought sold put let fell held stood ran sat`)
const RELATIVE = listed('who that which where when what how whose because if')
/** No clause that begins with them is told by itself. */
const PARTING = listed(
  `before after until while since who which whose does did do can could will would should`,
)
const WHO = listed('who which whose')
const PRONOUNS = listed('i he she we they you it')
const ARTICLES = listed('the a an my your his her our their')
const JOINING = listed(
  'and or but so of in on at by for with from to inside under near about into behind over',
)

const SUBJECTS = listed('i he she we they you it my our his her the')

const spoken = ({ bare }: SaidWord): string => bare.toLowerCase().replaceAll('’', "'")

/** Or a number in digits */
const isName = (word: SaidWord): boolean =>
  /^\p{Nd}/u.test(word.bare) || (/^\p{Lu}/u.test(word.bare) && spoken(word).split("'")[0] !== 'i')

/** "Seven Dad built a pool" is about somebody's age. */
const isSubject = (word: SaidWord): boolean => SUBJECTS.has(spoken(word)) || isName(word)

/** "Cried into a towel", of "she sat down and cried into a towel", tells of nobody. */
const isVerb = (word: string): boolean => FINITE.has(word) || /\p{L}{3}(?:ed|ing)$/u.test(word)

/** Nor does "twelve", of "four hundred and twelve", tell a number that anybody has said. */
export function mayBegin(words: SaidWord[], at: number): boolean {
  const before = words.slice(Math.max(0, at - WORDS_HANGING), at)
  const clause = before.slice(before.findLastIndex(({ isMarked }) => isMarked) + 1).map(spoken)
  const last = clause.at(-1)
  if (last === undefined) return true
  if (clause.some((each) => HANGING.has(each))) return false
  const word = spoken(words[at]!)
  const isFigure = FIGURES.has(word.split('-')[0]!)
  if (isFigure && (last === 'and' || words.slice(at + 1, at + 2).some(isSubject))) return false
  if (LINKS.has(last)) return !isVerb(word)
  return ASKING.has(word) || (!JOINED.has(last) && (NAMED.has(word) || isFigure))
}

export function mayEnd(words: SaidWord[], last: number): boolean {
  const [word, next] = [words[last]!, words[last + 1]]
  if (next === undefined || word.isMarked) return true
  return !UNFINISHED.has(spoken(word)) && !GOING_ON.has(spoken(next))
}

/** "The hat he wore", "the night the gun didn't go off" and "the man who wore it" are phrases, whatever verbs they have. */
function isOfRelative(words: string[], at: number): boolean {
  const verb = words[at - 1] === 'ever' ? at - 1 : at
  const [subject = '', before = ''] = [words[verb - 1]?.split("'")[0], words[verb - 2]]
  const isShort = PRONOUNS.has(subject) && !LINKS.has(before)
  const isOfOther = verb > 2 && ARTICLES.has(before) && !JOINING.has(words[verb - 3]!)
  return isShort || isOfOther || words.slice(0, verb).some((word) => RELATIVE.has(word))
}

/** Within a clause, only a thing with all that is said of it there is whole. */
export function isWhole(words: SaidWord[], first: number, behind: number): boolean {
  const before = words[first - 1]
  // "Who are afraid of the water" tells of nobody, and asks nothing.
  if (WHO.has(spoken(words[first]!)) && !words.at(-1)!.text.endsWith('?')) return false
  if (!before || before.isMarked) return true
  if (LINKS.has(spoken(before))) return !PARTING.has(spoken(words[first]!))
  const own = words.slice(first, behind)
  const end = words.slice(first).findIndex(({ isMarked }) => isMarked)
  const phrase = own.map(spoken)
  return (
    (end < 0 ? words.length : first + end + 1) === behind &&
    phrase.every((word, at) => at === 0 || !FINITE.has(word) || isOfRelative(phrase, at)) &&
    !phrase.some((word, at) => LINKS.has(phrase[at - 1]!) && (PRONOUNS.has(word) || isVerb(word)))
  )
}
