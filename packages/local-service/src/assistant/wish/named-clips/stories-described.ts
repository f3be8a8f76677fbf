import { FILM_WORD } from '../../../film-names/film-words.ts'
import { isMood, isOnlyMood, SHAPE, shapeOfUse } from '../../../requests/index.ts'
import { isUntold, storiesKnown, type Story } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { saysGoing } from '../message/giving-way.ts'
import type { Wish } from '../wish.ts'
import { isOfMost, placesCalled } from './clips-about.ts'
import { tellingIn } from './telling-words.ts'

const CLIP = '(?:one|story|clip|bit)'
/** What is wanted of a clip, and tells nothing of it */
const BEHIND = String.raw`(?=,|[.;!?]|$| (?:(?:in|as) (?:an? )?)?${SHAPE}\b| (?:too|also|as well|please|pls|for|next|instead)\b)`
/** "The one with the grandma who can't read", "the onion ring one" */
const DESCRIBED = new RegExp(
  String.raw`\b(?:the|that) (?:other |new )?(?:${CLIP} (?:(?:you|u) (?:had|got|have) )?(?:with|w|about|where|of) (?<about>[^.,;:!?]+?)|(?<called>(?:[\p{L}'’-]+ ){1,4}?)${CLIP})${BEHIND}`,
  'giu',
)
/** Whoever speaks so of a clip means one that is there. */
const OF_THERE =
  /\b(?:leave|keep|not|without|than|like|but|except|from|of|in|instead|back|cut|shorten|trim|love|liked?)\b|n['’]t\b/iu
const CLAUSES = /[.!?;]\s+|,\s+(?=(?:and|but|then)\b)/

/** So much more of a description, a story has to tell that no clip shows. */
const CLEARLY = 1.5

const partOf = ({ whole, clips }: Story, facts: Facts) =>
  whole ?? (clips[0] ? facts.partsOf(clips[0].projectId)[0] : undefined)

/** Whether a story that no clip has shown yet tells more of what some words describe than any that one shows */
function isOfOther(words: string, there: Wish, facts: Facts): boolean {
  const stories = storiesKnown(there, facts)
  const parts = stories.map((story) => partOf(story, facts))
  const heard = stories.filter((_, at) => parts[at] !== undefined)
  const told = facts.toldOf(
    words,
    parts.filter((part) => part !== undefined),
  )
  if (!told) return false
  const mostOf = (isNew: boolean): number =>
    Math.max(0, ...told.filter((_, at) => isUntold(heard[at]!) === isNew))
  return mostOf(true) > CLEARLY * mostOf(false)
}

/** "The onion ring", but not "the funniest", "the sad" and "the YouTube" one */
const tellsStory = (name: string): boolean =>
  tellingIn(name).length > 0 &&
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

/**
 * "Do the one with the grandma who can't read", where another grandma has a clip: what is described is looked for among the
 * stories of all clips and those that none shows yet, and where the latter tell more of it, a new one is meant.
 */
export function withStoriesDescribed(text: string, there: Wish, facts: Facts): string {
  const { titles, topics } = there.results!
  const newIn = (groups: Record<string, string | undefined>): string | undefined => {
    const { about, called = '' } = groups
    const name = (about ?? called).trim()
    const isThere = !tellsStory(name) || placesCalled(name, { titles, topics }).length > 0
    if (isThere || !isOfOther(name, there, facts)) return undefined
    return `one more about ${about ? name : `the ${name}`}`
  }
  const pointing = text.replaceAll(ASKED_BEFORE, (words: string, ...found: unknown[]) => {
    const { question = '', order } = found.at(-1) as Record<string, string | undefined>
    const named = ASKING.test(question) && [...question.matchAll(DESCRIBED)].at(-1)?.groups
    const told = named && newIn(named)
    return told ? `${order}${told}` : words
  })
  return pointing.replaceAll(DESCRIBED, (words: string, ...found: unknown[]) => {
    const groups = found.at(-1) as Record<string, string | undefined>
    const before = pointing
      .slice(0, found.at(-3) as number)
      .split(CLAUSES)
      .at(-1)!
    const clause = `${before} ${(groups.about ?? groups.called)!.replace(/\S+/g, '')}`
    const isLeft = [ASKING, OF_THERE].some((each) => each.test(clause)) || saysGoing(clause)
    return isLeft ? words : (newIn(groups) ?? words)
  })
}
