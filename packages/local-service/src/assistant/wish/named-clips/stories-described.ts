import { wordsWithTagsIn } from '../../../english/grammar.ts'
import { FILM_WORD } from '../../../film-names/film-words.ts'
import { isMood, isOnlyMood, PLACE_WANTED, SHAPE, shapeOfUse } from '../../../requests/index.ts'
import { isUntold, storiesKnown, type Story } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { saysGoing } from '../message/giving-way.ts'
import type { Wish } from '../wish.ts'
import { isOfMost } from './clips-about.ts'
import { clipsNumbered } from './clips-described.ts'
import { tellingIn } from './telling-words.ts'

const CLIP = '(?:one|story|clip|bit)'
/** What is wanted of a clip, and tells nothing of it */
const NEXT = String.raw`(?:and|plus|&) (?:do|make|then|also|can|i|(?:the|that) (?:[\p{L}'’-]+ ){0,4}${CLIP}\b)`
const END = String.raw`\W*(?:$|[,.;!?]|\b(?:and|but|please|pls)\b)`
const BEHIND = String.raw`(?=,|[.;!?]|$| ${NEXT}| (?:(?:in|as) (?:an? )?)?${SHAPE}\b| ${PLACE_WANTED}| (?:too|also|as well|please|pls|next|instead|shorter|longer|tighter|again|back)${END})`
/** "The one with the grandma who can't read", "the onion ring one" */
const DESCRIBED = new RegExp(
  String.raw`\b(?:the|that) (?:other |new )?(?:${CLIP} (?:(?:you|u) (?:had|got|have) )?(?:with|w|about|where|of) (?<about>[^.,;:!?]+?)|(?<called>(?:[\p{L}'’-]+ ){1,4}?)${CLIP})${BEHIND}`,
  'giu',
)
/** Whoever speaks so of a clip means one that is there. */
const OF_THERE =
  /\b(?:leave|keep|not|without|than|like|but|except|from|of|in|instead|back|cut|shorten|trim|love|liked?|wanted|meant|said)\b|n['’]t\b/iu
/** "Cut the bit about the toes" */
const BIT = /^(?:the|that) (?:other |new )?bit\b/i
const CLAUSES =
  /[.!?;]\s+|,\s+(?=(?:and|but|then)\b)|\b(?:and|but|then)\s+(?=(?:(?:please|also|then|can you) )?(?:do|make|add|get|give|bring|put|i|we)\b)/i

/** So much more of a description, a story has to tell that no clip shows. */
const CLEARLY = 1.5

const partOf = ({ whole, clips }: Story, facts: Facts) =>
  whole ?? (clips[0] ? facts.partsOf(clips[0].projectId)[0] : undefined)

/** Whose story tells clearly more of what some words describe: that of a clip, by its place, or one that none has shown yet */
function storyMeant(words: string, there: Wish, facts: Facts): { place?: number } | undefined {
  const stories = storiesKnown(there, facts)
  const parts = stories.map((story) => partOf(story, facts))
  const heard = stories.filter((_, at) => parts[at] !== undefined)
  const told = facts.toldOf(
    words,
    parts.filter((part) => part !== undefined),
  )
  if (!told) return undefined
  const most = Math.max(0, ...told)
  const meant = heard[told.indexOf(most)]
  if (!meant) return undefined
  // Of several that no clip shows, any may be the one.
  const others = told.filter((_, at) =>
    isUntold(meant) ? !isUntold(heard[at]!) : heard[at] !== meant,
  )
  if (most <= CLEARLY * Math.max(0, ...others)) return undefined
  const [clip, version] = meant.clips
  if (isUntold(meant)) return {}
  return clip && !version ? { place: there.results!.projectIds.indexOf(clip.projectId) } : undefined
}

/** "The onion ring", but not "the wrong", "the funniest", "the sad" and "the YouTube" one */
const tellsStory = (name: string): boolean =>
  tellingIn(name).length > 0 &&
  !wordsWithTagsIn(name).at(-1)!.is('Adjective') &&
  !isMood(name) &&
  !isOnlyMood(name) &&
  !isOfMost(name) &&
  !shapeOfUse(name) &&
  name.search(FILM_WORD) < 0

const ASKING =
  /^\W*(?:\p{L}+\W+)?(?:what(?:['’]?s)?|which|who|whose|where|why|how|is there|are there|did)\b/iu
/** "What's the one with the grandma? Do that one too" */
const ASKED_BEFORE =
  /(?<=^|[.!]\s+)(?<question>[^.!?]*)\?\s+(?<order>[^.!?]*?)\b(?:that one|that|it)\b/giu

/** "The one with the dog is too long" */
const SAID_OF =
  /^(?:(?:the|his|her|my|their|an?) )?(?:[\p{L}'’-]+ ){1,2}(?:is|isn['’]?t|was|can|could|has|must|should|needs?|goes|looks?|feels?|drags?|stays?)\b/iu
/** "2 more, the one about money and the one about the food" */
const COUNTED = /\b(?:\d+|two|three|four|five|some|another|one) (?:more|others?|new)\b/i

const LISTED = /(\bone more about [^.,;!?]+ (?:and|plus|&) )one more about/g

/** Of a whole sentence, its words are easily taken for something else that is wanted. */
const MOST_WORDS = 3

/**
 * "Do the one with the grandma who can't read", where another grandma has a clip: what is described is looked for among the
 * stories of all clips and those that none shows yet. Of the latter, a new one is meant; a clip is called by its number.
 */
export function withStoriesDescribed(text: string, there: Wish, facts: Facts): string {
  const { projectIds, titles, topics = [] } = there.results!
  const said = projectIds.map((id, at) =>
    tellingIn(`${titles[at]} ${topics[at]} ${facts.saidIn(id)}`),
  )
  /** A clip that says all of a name is the one, whatever else tells more of it. */
  const isShown = (name: string): boolean =>
    said.some((stems) => tellingIn(name).every((stem) => stems.includes(stem)))
  const isCounted = COUNTED.test(text)
  const toldOf = (groups: Record<string, string | undefined>, mayBeNew: boolean) => {
    const { about, called = '' } = groups
    const name = (about ?? called).trim()
    const isLong = about !== undefined && name.split(' ').length > MOST_WORDS
    const isNew = mayBeNew && !isShown(name)
    if (!tellsStory(name) || !(isNew || isLong)) return undefined
    const { place } = storyMeant(name, there, facts) ?? { place: -1 }
    if (place === undefined)
      return isNew ? `one more about ${about ? name : `the ${name}`}` : undefined
    return isLong && place >= 0 ? clipsNumbered([place]) : undefined
  }
  const pointing = text.replaceAll(ASKED_BEFORE, (words: string, ...found: unknown[]) => {
    const { question = '', order } = found.at(-1) as Record<string, string | undefined>
    const named = ASKING.test(question) && [...question.matchAll(DESCRIBED)].at(-1)?.groups
    const told = named && toldOf(named, true)
    return told ? `${order}${told}` : words
  })
  const told = pointing.replaceAll(DESCRIBED, (words: string, ...found: unknown[]) => {
    const groups = found.at(-1) as Record<string, string | undefined>
    const before = pointing.slice(0, found.at(-3) as number)
    const clause = before.split(CLAUSES).at(-1)!
    const isWithin = BIT.test(words) && OF_THERE.test(clause)
    const isSaidOf = isWithin || SAID_OF.test(groups.about ?? '') || saysGoing(words)
    if (ASKING.test(clause) || isSaidOf || isCounted) return words
    return toldOf(groups, !OF_THERE.test(clause) && !saysGoing(clause)) ?? words
  })
  // What is said behind a list is said of all of it.
  return told.replaceAll(LISTED, '$1one about')
}
