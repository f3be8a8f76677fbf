import { doMeet } from '../../../choosing/index.ts'
import { isSmallWord, tellingStemsIn } from '../../../english/words.ts'
import type { MarkedPassage, Reading } from '../../../requests/index.ts'
import type { ToldStory } from '../../../runs/brief.ts'
import { standingIn } from '../clips-spoken-of/clip-standing.ts'
import type { Facts } from '../facts.ts'
import { saysGoing } from '../message/giving-way.ts'
import { placesCalled } from '../named-clips/clips-about.ts'
import { namesPlace, placesCounted } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Wish } from '../wish.ts'

/** What a message names: a story that a plan has told, or something that none has shown yet */
export type Named = {
  words: string
  start: number
  story?: ToldStory
  isOut: boolean
  /** It is only spoken of: nothing says that it is wanted. */
  isMentioned: boolean
}

const BREAK = /[.!?;:,()\n]+(?=\s|$)|\s(?:and|n|plus|but|&)\s/gi
const NOT =
  /\b(?:not|no|nope|wrong|without|never)\b|\b(?:is|are|was|were|does|did|do)n['’]?t\b|^\W*(?:instead of|rather than)\b/i
/** "You had the thief on the bus" */
const SHOWN =
  /^.*\b(?:you|u)(?:['’]ve| have)? (?:had|took|taken|picked|chose|showed|got) (?=the\b)/i
/** "The taxi isn't funny", "the sourdough one you had before" */
const SAID_OF =
  /\s(?:(?:is|are|was|were|does|did)(?:n['’]?t)?|can|has|had|should|must|goes|you|u)\b.*$/i
const DEFINITE =
  /^\W*(?:(?:and|yes|no+|so|but|oh|ok(?:ay)?|only|just|still|then)\W+)*(?=(?:the|number|clip)\s)/i
/** "The one with the mushrooms and beans" */
const HOLDING = /\b(?:one|bit|part|story|clip) (?:with|about|where)\b/i

const FIRST_OF = /^(?:the )?(?:first|last) (?:\d+|two|three|four)\b/i
/** "The thief on the bus" is the thief, whatever else is cut out of his story. */
const BEHIND = /\s(?:on|in|at|under|with|from|of|to|who)\s.*$/i
/** "The first on the sorting" */
const NUMBERING = /^(?: one| clip)?(?::| (?:on|about|with)\b)/i

type Span = { start: number; text: string }

const endOf = ({ start, text }: Span): number => start + text.length

/** What stands between two breaks; whatever is marked is in one piece. */
function clausesOf(text: string, marked: Span[]): Span[] {
  const breaks = [...text.matchAll(BREAK)].filter(
    ({ index }) => !marked.some((each) => each.start <= index && index < endOf(each)),
  )
  const starts = [0, ...breaks.map(({ index, 0: words }) => index + words.length)]
  return starts.map((start, at) => ({ start, text: text.slice(start, breaks[at]?.index) }))
}

/** "The one with the mushrooms" and "beans" are one thing. */
function joined(marked: MarkedPassage[], text: string): MarkedPassage[] {
  return marked.reduce<MarkedPassage[]>((all, each) => {
    const last = all.at(-1)
    const isOfLast =
      last?.mark === each.mark &&
      HOLDING.test(last.text) &&
      text.slice(endOf(last), each.start) === ' and ' &&
      !/^(?:the|one|a)\b/i.test(each.text)
    if (!isOfLast) return [...all, each]
    return [...all.slice(0, -1), { ...last, text: text.slice(last.start, endOf(each)) }]
  }, [])
}

/**
 * The only story that is called so, or else that tells the most of all that some words name; of those that tell
 * as much, the one that is planned.
 */
function storyTelling(words: string, among: ToldStory[][], facts: Facts): ToldStory | undefined {
  const stems = tellingIn(words).filter((stem) => !isSmallWord(stem))
  if (stems.length === 0) return undefined
  const texts: ((story: ToldStory) => string)[] = [
    ({ title }) => title,
    (story) => `${story.title} ${facts.saidWithin(story)}`,
    // What somebody has asked for several at once tells none of them.
    ({ topics = [] }) => (/ and /.test(topics.join()) ? '' : topics.join()),
  ]
  for (const textOf of texts) {
    const found = among.map((stories) =>
      stories.flatMap((story) => {
        const said = tellingStemsIn(textOf(story))
        const isTold = stems.every((stem) => said.includes(stem))
        return isTold ? { story, worth: said.filter((stem) => stems.includes(stem)).length } : []
      }),
    )
    const most = Math.max(0, ...found.flat().map(({ worth }) => worth))
    const best = found.map((group) => group.filter(({ worth }) => worth === most))
    const [first, ...others] = best.find(({ length }) => length > 0) ?? []
    if (first) return others.length === 0 ? first.story : undefined
  }
  return undefined
}

/** Where all other clips of a plan are named, what nearly names the last one means that. */
function withLastOne(names: Named[], shows: ToldStory[], facts: Facts): Named[] {
  const open = names.filter(({ story }) => !story)
  const [last, ...others] = shows.filter((each) => names.every(({ story }) => story !== each))
  if (!last || others.length > 0 || open.length !== 1 || names.length !== shows.length) return names
  const told = tellingStemsIn(
    [last.title, ...(last.topics ?? []), facts.saidWithin(last)].join(' '),
  )
  const isNear = tellingIn(open[0]!.words).some((stem) => told.includes(stem))
  return isNear ? names.map((each) => (each.story ? each : { ...each, story: last })) : names
}

/** The stories that a message names, among those that are planned and those that were before, and what it wants beside them */
export function toldNamesIn(said: Reading, plan: Wish, facts: Facts): Named[] {
  const { text } = said
  const { shows = [], told = [] } = plan
  const before = told.toReversed().reduce<ToldStory[]>((all, story) => {
    const isKnown = [...shows, ...all].some((each) => doMeet(each, story))
    return isKnown ? all : [...all, story]
  }, [])
  const storiesNamed = (words: string): (ToldStory | undefined)[] => {
    if (/\bnew (?:ones?|clips?)\b/i.test(words)) return shows
    const isPlace = namesPlace(words) && tellingIn(words).length === 0
    const counted = isPlace ? placesCounted(words, shows.length).map((at) => shows[at]) : []
    return counted.length > 0 ? counted : [storyTelling(words, [shows, before], facts)]
  }
  // "It still says something about the bicycle, that one should stay"
  const isLeft = ({ start }: MarkedPassage): boolean => {
    const [before = ''] = /[^.!?]*$/.exec(text.slice(0, start)) ?? []
    const [behind = ''] = /^[^.!?]*/.exec(text.slice(start)) ?? []
    return plan.before?.isDone === true && standingIn(before + behind)?.is === 'left'
  }
  const { titles = [] } = (plan.before?.isDone && plan.before.results) || {}
  const isNumber = ({ start, text: words }: MarkedPassage): boolean =>
    tellingIn(words).length === 0 && NUMBERING.test(text.slice(start + words.length))
  const marks = said.passages.filter(
    (each) =>
      /^(?:wanted|unwanted|results|kept)$/.test(each.mark) && !isLeft(each) && !isNumber(each),
  )
  const marked = joined(marks, text)
  const names = clausesOf(text, marked).flatMap((clause): Named[] => {
    const own = marked.filter(({ start }) => start >= clause.start && start < endOf(clause))
    const isOut = NOT.test(clause.text) || saysGoing(clause.text)
    if (own.length > 0)
      return own.flatMap(({ mark, text: marked, start }) => {
        const [words = marked] = FIRST_OF.exec(text.slice(start)) ?? []
        return storiesNamed(words).flatMap((story) => {
          // What a finished clip is called by speaks of that one.
          if (!story && placesCalled(words, { titles }).length > 0) return []
          const isRefused = mark === 'unwanted' || (mark !== 'wanted' && isOut)
          return { words, start, story, isOut: isRefused, isMentioned: false }
        })
      })
    const shown = clause.text.replace(SHOWN, '')
    const subject = shown.replace(SAID_OF, '')
    const isName = DEFINITE.test(shown) || (isOut && subject !== shown && !/\s\S+\s/.test(subject))
    const words = subject.replace(DEFINITE, '')
    const whole = isName ? storiesNamed(words) : []
    const stories = isName && !whole[0] ? storiesNamed(words.replace(BEHIND, '')) : whole
    return stories.flatMap((story) =>
      story ? { words, start: clause.start, story, isOut, isMentioned: true } : [],
    )
  })
  return withLastOne(names, shows, facts)
}
