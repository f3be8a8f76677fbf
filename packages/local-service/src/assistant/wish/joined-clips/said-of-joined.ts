import { shapeIn } from '../../../requests/index.ts'
import { clausesSaid } from '../clips-together/clauses-said.ts'
import { namesSaidIn } from '../clips-together/names-said.ts'
import { tellsPlace } from '../clips-together/place-told.ts'
import { around } from '../clips-together/places-together.ts'
import { wantsOwnClip } from '../clips-together/stories-ordered.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { JoinedNamed } from './joined-named.ts'
import type { Pieces } from './pieces-known.ts'

/** A message parted into what it says of the inside of a clip, all else of it blank, and the rest */
export type Parted = { inside: string; rest: string }

type Clause = { text: string; start: number; link: string }

const LINK = /[.!?;:…]+(?=\s|$)\s*|,\s+(?:(?:and|but|plus)\s+)?|\s[–-]+\s|\s(?:and|but|plus)\s/gi

function clausesIn(text: string): Clause[] {
  const links = [...text.matchAll(LINK)]
  const starts = [0, ...links.map(({ 0: link, index }) => index + link.length)]
  return starts.map((start, at) => ({
    text: text.slice(start, links[at]?.index),
    start,
    link: links[at - 1]?.[0] ?? '',
  }))
}

/** What becomes of a clip as a whole: "keep the long one", "move the long one up" */
const OF_WHOLE =
  /\b(?:keep|leave|drop|delete|remove|throw|take|bin|lose|ditch|scrap|kick|put|move|swap|replace|exchange|call|rename|name|love|like)(?: (?:out|away|down|up))?\s*$/i
/** "Before the long one", but not "at the end of the long one" */
const BESIDE =
  /\b(?:before|after|behind|under|below|above|next to|besides?|than|like|(?<!same )as|(?:instead|place|front|version|copy|top|outside) of)\s*$/i
/** "The long one first", where nothing else is named */
const PLACED =
  /^\W*(?:(?:should|must|can|goes?|comes?|is|to|be|at|the|in|very|right)\W+)*(?:first|last|top|end|start|beginning|front|bottom|out|away|back)\b(?! (?:with|on)\b)/i
const KEEPING = /^\W*(?:keep|leave)\b|\b(?:stays?|remains?|untouched)\b/i
const OF_TITLE = /\b(?:call|name|rename|title|headline|caption|subtitle|music|font)\w*\b/i
const BACK = /\bback to (?:how|the way|what|normal|its)\b|\bas (?:it|they) (?:was|were)\b|\bundo\b/i
const MORE =
  /^\W*(?:(?:and|plus|also|but) )*(?:do|make|give|get) (?:me|us) (?!it\b|that\b|this\b|the same\b)|\b(?:another|(?:\d+|one|two|three|some) more|new (?:ones?|clips?)|(?:its|their) own|as (?:an? )?(?:[a-z]+ )?(?:clip|video|short|reel)s?)\b/i
/** "The short ones all square": all that were not put together */
export const OF_SINGLES =
  /\b(?:short|small|single|separate|individual)(?:er)? (?:ones|clips|videos)\b/i
const OPENING =
  /\b(?:forg[eo]t\w*|misunderst\w*|mean|meant|wrong)\b|^\W*(?:(?:no+|nope|ok|super|great|thanks?|sorry|hm+|ugh)\b\W*)+$/i

/** "Too long, drop the moss from the long one": what stands beside it is done about it. */
const TOO_LONG =
  /^\W*(?:(?:no|hm+|ok|but|it|that|this|is|was|s|still|now|really|just|a|bit|little|far|way|much)\b\W*)*too (?:long|short)(?: (?:now|for [^.,;]+))?\W*$/i

const TAKING_OUT = /\b(?:out|without|drop|cut|lose|remove|delete|skip)\b/i

/** "The elephant clip", "clip 2", "the single aardvark" */
const SINGLE =
  /\b(?:the|that|my) (?:[\p{L}'’-]+ ){1,3}?(?:one|clip|video)\b|\bclips? \d|\b(?:single|original)s?\b/iu

/** "The single clips aren't needed any more" */
const SINGLES =
  /\b(?:single|separate|individual|original) (?:ones|clips|videos|versions)\b|\b(?:singles|originals|individuals)\b/i

/** Whether a clause that follows what is said of the inside of a clip speaks of another one */
function isOfOthers({ text }: Clause, pieces: Pieces): boolean {
  if (OF_TITLE.test(text) || BACK.test(text)) return true
  if (MORE.test(text) || OF_SINGLES.test(text) || wantsOwnClip(text)) return true
  if (KEEPING.test(text)) return false
  if (SINGLES.test(text)) return true
  const clauses = clausesSaid(text)
  // Whatever only comes close to a name is told by another clip, or by none.
  const names = { ...pieces.names, meant: undefined }
  const [place] = clauses
    .flatMap((clause) => namesSaidIn(clause, names))
    .filter((name) => tellingIn(name.text).length > 0)
    .flatMap((name) => placesNamed(name.text, names))
  if (place === undefined) return false
  if (shapeIn(text)) return true
  if (tellsPlace(text)) return false
  const isIn = clauses.some(({ role }) => role === 'in' || role === 'not')
  return SINGLE.test(text) || (!isIn && place >= pieces.count)
}

/** Whether a clause speaks of the inside of a clip that it names */
function isInside(clause: Clause, { text: name, start }: JoinedNamed, last?: Clause): boolean {
  const [before, behind] = [
    clause.text.slice(0, start - clause.start),
    clause.text.slice(start - clause.start + name.length),
  ]
  const isAlone = !/\p{L}/u.test(before + behind)
  // "Drop the goat one and the long one"
  const isListed = isAlone && /\band\b/i.test(clause.link) && last && SINGLE.test(last.text)
  return !OF_WHOLE.test(before) && !BESIDE.test(before) && !PLACED.test(behind) && !isListed
}

/** "The goat in the long one", behind what is done with it and with others */
const ONLY_NAMED = /^(?:the|my|our|that|his|her) |^[\p{L}'’-]+ (?:in|from|out|to|at|of)\b/iu
const isGoingOn = (clauses: Clause[], at: number): boolean =>
  at > 0 && !/[.!?;:]/.test(clauses[at]!.link) && ONLY_NAMED.test(clauses[at]!.text)

/** "Better without the roof. Take it out of the long one" */
const POINTING_OUT =
  /^\W*(?:(?:so|please|then|and|but)\W+)*(?:take|leave|throw|drop|cut|get|remove|kick) (?:it|them|that|those)\b/i

/**
 * What a message says of the inside of a clip that was put together, from where it names that on; `isOpen` where that is
 * all that it may speak of. Nothing where it doesn't speak of it.
 */
export function saidOfJoined(
  text: string,
  named: JoinedNamed[],
  pieces: Pieces,
  isOpen: boolean,
): Parted | undefined {
  const own = named.filter(({ ids }) => ids.includes(pieces.id))
  const left = around(
    text,
    named.map((each) => ({ ...each, mark: 'results', likelihood: 1, contrary: 0 })),
  )
  const clauses = clausesIn(left)
  let isIn = isOpen
  const sides = clauses.map((clause, at): boolean | undefined => {
    const end = clause.start + clause.text.length
    const name = named.findLast((each) => each.start >= clause.start && each.start < end)
    if (name) isIn = own.includes(name) && isInside(clause, name, clauses[at - 1])
    else if (isIn && isOfOthers(clause, pieces)) isIn = false
    return isIn
  })
  // "Swap the ring and the goat in the long one"
  for (const at of [...clauses.keys()].toReversed())
    if (
      sides[at] &&
      !sides[at - 1] &&
      (isGoingOn(clauses, at) || POINTING_OUT.test(clauses[at]!.text)) &&
      !isOfOthers(clauses[at - 1]!, pieces)
    )
      sides[at - 1] = true
  if (!sides.includes(true)) return undefined
  // "You forgot the swap: …" only opens what comes next.
  for (const [at, { text: words }] of clauses.entries()) {
    const isReason = TOO_LONG.test(words)
    const isDone = isReason && sides[at - 1] && TAKING_OUT.test(clauses[at - 1]!.text)
    if (isDone || ((isReason || OPENING.test(words)) && sides[at + 1])) sides[at] = undefined
  }
  const [inside, rest] = [true, false].map((side) =>
    clauses.reduce((all, { start, text: words }, at) => {
      const next = clauses[at + 1]?.start ?? text.length
      const source = side ? left : text
      const said = sides[at] === side ? source.slice(start, next) : ' '.repeat(next - start)
      return all + (words || said ? said : '')
    }, ''),
  ) as [string, string]
  return { inside, rest: rest.replace(/\s+/g, ' ').trim() }
}
