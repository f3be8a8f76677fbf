import { ORDINALS, shapeIn } from '../../../requests/index.ts'
import { around, type Clause as Said, clausesSaid } from '../clips-together/clauses-said.ts'
import { CLOSING, isJoining } from '../clips-together/listed/joining-said.ts'
import { namesListedIn } from '../clips-together/listed/names-listed.ts'
import { onlyStays } from '../clips-together/listed/only-order.ts'
import { namesSaidIn } from '../clips-together/names-said.ts'
import { tellsPlace } from '../clips-together/place-told.ts'
import { wantsOwnClip } from '../clips-together/stories-ordered.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { JoinedNamed } from './joined-named.ts'
import { REST_STAYING } from './pieces-after.ts'
import type { Pieces } from './pieces-known.ts'
import { partedBySentences } from './sentences-cut.ts'

/** A message parted into what it says of the inside of a clip, all else of it blank, and the rest */
export type Parted = { inside: string; rest: string }

type Clause = { text: string; start: number; link: string }

const LINK = /[.!?;:…]+(?=\s|$)\s*|,\s+(?:(?:and|but|plus)\s+)?|\s[–-]+\s|\s(?:and|but|plus)\s/gi

export function clausesIn(text: string): Clause[] {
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
/** "Don't touch the long one", "don't change what's in there" */
const UNTOUCHED = /(?:n['’]t|\bnot|\bnever) (?:touch|change|alter)\b[^.!?;]*$/i
/** "Before the long one", but not "at the end of the long one" */
const BESIDE =
  /\b(?:before|after|behind|under|below|above|next to|besides?|than|like|(?<!same )as|(?:instead|place|front|version|copy|top|outside) of)\s*$/i
/** "The long one first", where nothing else is named */
const PLACED =
  /^\W*(?:(?:should|must|can|goes?|comes?|is|to|be|at|the|in|very|right)\W+)*(?:first|last|top|end|start|beginning|front|bottom|out|away|back)\b(?! (?:with|on)\b)/i
/** "The loaf and the long one swap places" */
const SWAPPING =
  /^\W*(?:(?:should|must|can|could|please)\W+)*(?:swap|switch|change|trade) (?:places|positions)\b/i
const WITHIN = /\b(?:in|into|inside|within|to|onto)\s*$/i
const KEEPING = /^\W*(?:keep|leave)\b|\b(?:stays?|remains?|untouched)\b/i
const OF_TITLE = /\b(?:call|name|rename|title|headline|caption|subtitle|music|font)\w*\b/i
const BACK = /\bback to (?:how|the way|what|normal|its)\b|\bas (?:it|they) (?:was|were)\b|\bundo\b/i
const MORE =
  /^\W*(?:(?:and|plus|also|but) )*(?:do|make|give|get) (?:me|us) (?!it\b|that\b|this\b|the same\b)|\b(?:another|(?:\d+|one|two|three|some) more|new (?:ones?|clips?)|(?:its|their) own|as (?:an? )?(?:[a-z]+ )?(?:clip|video|short|reel)s?)\b/i
/** "The short ones all square": all that were not put together */
export const OF_SINGLES =
  /\b(?:short|small|little|single|separate|individual)(?:er)? (?:ones|clips|videos)\b/i
const OPENING =
  /\b(?:forg[eo]t\w*|misunderst\w*|mean|meant|wrong)\b|^\W*(?:(?:ok|super|great|thanks?|sorry|hm+|ugh)\b\W*)+$/i

/** "Too long, drop the moss from the long one": what stands beside it is done about it. */
const TOO_LONG =
  /^\W*(?:(?:no|hm+|ok|but|it|that|this|is|was|s|still|now|really|just|a|bit|little|far|way|much)\b\W*)*too (?:long|short)(?: (?:now|for [^.,;]+))?\W*$/i

const TAKING_OUT = /\b(?:out|without|drop|cut|lose|remove|delete|skip)\b/i

/** "The elephant clip", "clip 2", "the single aardvark" */
const SINGLE =
  /\b(?:the|that|my) (?:[\p{L}'’-]+ ){1,3}?(?:one|clip|video)\b|\bclips? \d|\b(?:single|original)s?\b/iu

/** "And lose the first clip", behind what is said of the long one */
const COUNTED_CLIP = new RegExp(
  String.raw`\b(?:the|my) (?:${ORDINALS.join('|')}|last) (?:clip|video)\b`,
  'i',
)
const ALONE = /^\W*(?:the|my|our) [\p{L}'’-]+\W*$/iu

/** "The single clips aren't needed any more", "the single goose can go" */
const SINGLES =
  /\b(?:the|my|our|its|his|her|their) (?:(?:two|three|four|five|\d) )?single (?!film\b)\p{L}|\b(?:single|separate|individual|original) (?:(?:wide|square|tall|upright) )?(?:ones|clips|videos|versions)\b|\b(?:singles|originals|individuals)\b/iu

/** "Take the two old reels out", but not "the parts in both reels" */
const SEVERAL_CLIPS =
  /(?<!\b(?:in|of|from|into) )\b(?:the|my|all|both|those|these) (?:[\p{L}\d]+ ){0,3}?(?:clips|videos|vids|reels|films|shorts|trailers|teasers|versions)\b/iu

const PLACED_ITSELF = /\b(?:can|could|should|may|must) (?:go|come|stand|be|move)\b/i

/** "Swap the goat for the hen" speaks of the clip that shows the goat. */
const EXCHANGING = /\b(?:swap|replace|exchange|switch)\b.*\b(?:for|with|by)\b/i

/** "Not the goat one! I mean the long one" */
const CORRECTED = /^\W*(?:no+\W+)?not (?:the|that|this|my)\b/i
const MEANT = /^\W*i (?:mean|meant)\b/i

/** A message in pieces, with what such a clip shows; `isOpen` where it names none of these */
type Told = { clauses: Said[]; pieces: Pieces; isOpen: boolean }

/** What a clause names of all that a clip may show, and how it does */
function placesIn({ text, start }: Clause, { clauses, pieces }: Told) {
  const end = start + text.length
  // Whatever only comes close to a name is told by another clip, or by none.
  const names = { ...pieces.names, meant: undefined }
  const own = clauses.filter((each) => each.start < end && each.start + each.text.length > start)
  const places = own
    .flatMap((clause) => namesSaidIn(clause, names))
    .filter((name) => name.start >= start && name.start < end && tellingIn(name.text).length > 0)
    .flatMap((name) => placesNamed(name.text, names))
  return { own, places }
}

/** Whether a clause that follows what is said of the inside of a clip speaks of another one */
function isOfOthers(clause: Clause, told: Told): boolean {
  const { text } = clause
  const { pieces, isOpen } = told
  if (OF_TITLE.test(text) || BACK.test(text)) return true
  if (MORE.test(text) || OF_SINGLES.test(text) || wantsOwnClip(text)) return true
  // "Also join the goat and the loaf"
  if (isJoining(text) && namesListedIn(text).length > 0) return true
  const { own, places } = placesIn(clause, told)
  const isOfShown = places.some((at) => pieces.usual.includes(at))
  // "The ring and the dog are just right", of which it shows neither
  if (onlyStays(text) && places.length > 0 && !isOfShown) return true
  if (KEEPING.test(text)) return false
  if (SINGLES.test(text) || SEVERAL_CLIPS.test(text) || (!isOpen && COUNTED_CLIP.test(text)))
    return true
  if (partedBySentences(text).ofSentences) return SINGLE.test(text)
  const [place] = places
  if (place === undefined) return false
  if (shapeIn(text)) return true
  // "The loaf, not the goat": a name alone goes on with what is said beside it.
  if (ALONE.test(text)) return false
  const isShown = pieces.usual.includes(place)
  // "The long one: roof out. And the loaf can go to the front", of which it shows none
  if (tellsPlace(text)) return !isShown && /[.!?;]/.test(clause.link) && PLACED_ITSELF.test(text)
  if (EXCHANGING.test(text) && !isShown) return true
  const isIn = own.some(({ role }) => /^(?:in|not|only)$/.test(role))
  // Where nothing else is spoken of, "drop the goat one" takes it out of there.
  return isShown && isOpen && own.some(({ role }) => role === 'out')
    ? false
    : SINGLE.test(text) || (!isIn && !isShown)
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
  // "Put the loaf and the long one together"
  const isPart = new RegExp(String.raw`^\W*(?:${CLOSING.source})`, 'iu').test(behind)
  // "The loaf in there at the end", but not "the long one at the end"
  const isPlaced = PLACED.test(behind) && !WITHIN.test(before)
  const isWhole =
    OF_WHOLE.test(before) ||
    UNTOUCHED.test(before) ||
    BESIDE.test(before) ||
    isPlaced ||
    SWAPPING.test(behind)
  return !isWhole && !isListed && !isPart
}

/** "The goat in the long one", behind what is done with it and with others */
const ONLY_NAMED = /^(?:the|my|our|that|his|her) |^[\p{L}'’-]+ (?:in|from|out|to|at|of)\b/iu
const isGoingOn = (clauses: Clause[], at: number): boolean =>
  at > 0 && !/[.!?;:]/.test(clauses[at]!.link) && ONLY_NAMED.test(clauses[at]!.text)

/** "Better without the roof. Take it out of the long one" */
const POINTING_OUT =
  /^\W*(?:(?:so|please|then|and|but)\W+)*(?:take|leave|throw|drop|cut|get|remove|kick) (?:it|them|that|those)\b/i

type Sides = (boolean | undefined)[]

/** With clauses that stand before those which name the clip, and go on with them: "swap the ring and the goat in the long one" */
function withBefore(sides: Sides, clauses: Clause[], told: Told): Sides {
  const all = [...sides]
  let isOfRest = false
  for (const at of [...clauses.keys()].toReversed()) {
    isOfRest = all[at] === true && (isOfRest || clauses[at]!.text.search(REST_STAYING) >= 0)
    const isOfNext = isOfRest || isGoingOn(clauses, at) || POINTING_OUT.test(clauses[at]!.text)
    if (all[at] && all[at - 1] === false && isOfNext && !isOfOthers(clauses[at - 1]!, told))
      all[at - 1] = true
  }
  return all
}

/** Without clauses that only open what comes next, or tell why: "you forgot the swap: …" */
function withoutOpening(sides: Sides, clauses: Clause[]): Sides {
  const all = [...sides]
  for (const at of [...clauses.keys()].toReversed()) {
    const { text } = clauses[at]!
    const next = all.slice(at + 1).find((side) => side !== undefined)
    const isReason = TOO_LONG.test(text)
    const isDone = isReason && all[at - 1] && TAKING_OUT.test(clauses[at - 1]!.text)
    const isCorrected = CORRECTED.test(text) && MEANT.test(clauses[at + 1]?.text ?? '')
    if (isDone || ((isReason || isCorrected || OPENING.test(text)) && next)) all[at] = undefined
  }
  return all
}

/**
 * What a message says of the inside of a clip that is put together, from where it names that on, or in all of it where it
 * names none. Nothing where it doesn't speak of it.
 */
export function saidOfJoined(
  text: string,
  id: string,
  named: JoinedNamed[],
  pieces: Pieces,
): Parted | undefined {
  const own = named.filter(({ ids }) => ids.includes(id))
  const left = around(text, named)
  // A title may have a comma.
  const clauses = clausesIn(around(text, named, 'x')).map((clause) => {
    return { ...clause, text: left.slice(clause.start, clause.start + clause.text.length) }
  })
  const told = { clauses: clausesSaid(left), pieces, isOpen: named.length === 0 }
  let isIn = named.every(({ isPointing }) => isPointing)
  let isHeaded = false
  const inside = clauses.map((clause, at): boolean => {
    const end = clause.start + clause.text.length
    const name = named.findLast((each) => each.start >= clause.start && each.start < end)
    isHeaded = clause.link.startsWith(':') ? isIn : isHeaded && !/[.!?;]/.test(clause.link)
    if (name) isIn = own.includes(name) && isInside(clause, name, clauses[at - 1])
    else if (isIn && !isHeaded && isOfOthers(clause, told)) isIn = false
    return isIn
  })
  if (!inside.includes(true)) return undefined
  const sides = withoutOpening(withBefore(inside, clauses, told), clauses)
  const saidOn = (source: string, side: boolean): string =>
    clauses
      .map(({ start }, at) => {
        const next = clauses[at + 1]?.start ?? text.length
        return sides[at] === side ? source.slice(start, next) : ' '.repeat(next - start)
      })
      .join('')
  return { inside: saidOn(left, true), rest: saidOn(text, false).replace(/\s+/g, ' ').trim() }
}
