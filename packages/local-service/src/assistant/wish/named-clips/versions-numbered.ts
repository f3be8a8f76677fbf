import { isDeepStrictEqual } from 'node:util'

import { tellingStemsIn } from '../../../english/words.ts'
import { ORDINALS, quotedIn, SHAPE, shapeIn } from '../../../requests/index.ts'
import { uncounted } from '../../../runs/clips/counted-titles.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { inOrder, placesAbout } from './clips-about.ts'
import { clipsNumbered } from './clips-described.ts'
import { tellingIn } from './telling-words.ts'

const CLIP = '(?:ones?|clips?|videos?|versions?)'
/** "The wide" goat, "the old uprights of" the goat, "the upright one", but not "the upright one with the goat" */
const SHAPED = new RegExp(
  String.raw`(?:\b(?:the|my|our) |(?<=^|[,.;:!?]\s|\b(?:and|but)\s))(?:(?:old|current|present|two|three) )?(?<shape>${SHAPE})(?:(?<of>(?:s| ${CLIP}) of) |(?<one> (?:one|clip|video|version)\b)(?! (?:more|with|about|where|that|which|from|for|of)\b)| )`,
  'giu',
)
/** "Goat: upright out" */
const LISTED = new RegExp(
  String.raw`(?<=^|[,.;!?]\s)(?<name>[\p{L}'’ -]{2,40}): (?:the )?(?<shape>${SHAPE})(?: one| version)? (?=(?:out|goes|can go|shorter|longer)\b)`,
  'giu',
)
/** "For the goat I only need" the wide one */
const ONLY = /\bonly (?:(?:need|want|keep|use|take) )?$/i
const ONE = /^ (?:one|clip|video|version)\b/i
/** What was there once may be called like what is there now. */
const OF_BEFORE = /\b(?:back|again|before|was|were|restore|undo|missing|gone)\b/i
const CLAUSES = /(?<=[.,;:!?]\s+)|\s(?=but )/
const JOINT = /^(?:,? (?:and|plus|&) |, )(?=the |my |our )/i
const WORD = /^ ?(?:the |my |our )?([\p{L}\d'’-]+)/iu
const NAMING = new RegExp(
  String.raw`\b(?:the|my|our) (?:(?:two|three|both|${SHAPE}) )?(?=\p{L})`,
  'giu',
)
/** "The first one out" speaks of another clip, whichever was named before. */
const PLACED = new RegExp(String.raw`\b(?:${ORDINALS.join('|')}|last|other)\b|\d`, 'i')

/** The clips that are there, with all that each of them says */
type Told = { clips: PresentPlan; said: string[][] }

/** A name at the beginning of a text, and the places of all versions of the clip that it means */
type Name = { length: number; places: number[] }

function nameAt(text: string, { clips, said }: Told): Name {
  let length = 0
  let left = said
  for (;;) {
    const [words = '', word = ''] = WORD.exec(text.slice(length)) ?? []
    const stems = tellingIn(word)
    const telling = left.filter((each) => stems.every((stem) => each.includes(stem)))
    if (stems.length === 0 || telling.length === 0) break
    length += words.length
    left = telling
  }
  const titles = clips.titles.map(uncounted)
  const meant = length > 0 ? placesAbout(text.slice(0, length), clips) : []
  const places = [...titles.keys()].filter((at) =>
    meant.some((each) => titles[each] === titles[at]),
  )
  return { length, places }
}

/** All names that are listed at the beginning of a text: "the goat and the roof" */
function namesAt(text: string, told: Told): Name[] {
  const name = nameAt(text, told)
  if (name.length === 0) return []
  const [joint] = JOINT.exec(text.slice(name.length)) ?? []
  const others = joint ? namesAt(text.slice(name.length + joint.length), told) : []
  return others.length === 0
    ? [name]
    : [{ ...name, length: name.length + joint!.length }, ...others]
}

/** A clause that names a single clip, in whatever shapes that is there, and what it says beside */
type Mention = { clause: string; places: number[]; left: string }

function mentionsIn(clause: string, told: Told): Mention[] {
  return [...clause.matchAll(NAMING)].flatMap(({ 0: words, index }) => {
    const { length, places } = nameAt(clause.slice(index + words.length), told)
    const left = clause.slice(0, index) + clause.slice(index + words.length + length)
    return length > 0 ? { clause, places, left } : []
  })
}

/** What a text has said of a clip last; nothing where that clause names another one, too */
function mentionedLast(before: string, told: Told): Mention | undefined {
  for (const clause of before.split(CLAUSES).toReversed()) {
    const [name, ...others] = mentionsIn(clause, told)
    if (name)
      return others.every((each) => isDeepStrictEqual(each.places, name.places)) ? name : undefined
    if (PLACED.test(clause)) return undefined
  }
  return undefined
}

const covered = (text: string): string =>
  quotedIn(text).reduce(
    (all, { start, end }) => all.slice(0, start) + ' '.repeat(end - start) + all.slice(end),
    text,
  )

/** Words that mean single versions of clips, where they stand, and what says the same by their numbers */
type Numbered = { start: number; end: number; told: string }

function numberedAt(
  { 0: words, index, groups }: RegExpExecArray,
  plain: string,
  done: number,
  told: Told,
): Numbered | undefined {
  const { shapes = [] } = told.clips
  const from = index + words.length
  const [before = ''] = /[^.!?;]*$/.exec(plain.slice(0, from)) ?? []
  const [behind = ''] = /^[^.!?;]*/.exec(plain.slice(from)) ?? []
  if (OF_BEFORE.test(before + behind)) return undefined
  const mention = groups!.one ? mentionedLast(plain.slice(0, index), told) : undefined
  const names = groups!.of ? namesAt(behind, told) : groups!.one ? [] : [nameAt(behind, told)]
  const versions = mention ? [mention.places] : names.map(({ places }) => places)
  const shape = shapeIn(groups!.shape!)
  const meant = versions.map((all) => all.filter((at) => shapes[at] === shape))
  const isKnown = meant.every((own, at) => own.length === 1 && versions[at]!.length > 1)
  if (!isKnown || meant.length === 0) return undefined
  const length = names.reduce((sum, name) => sum + name.length, 0)
  const [one = ''] = mention ? [] : (ONE.exec(behind.slice(length)) ?? [])
  const end = from + length + one.length
  const start = mention ? plain.lastIndexOf(mention.clause, index) : index
  if (mention && ONLY.test(plain.slice(0, index))) {
    const others = mention.places.filter((at) => !meant.flat().includes(at))
    return { start, end, told: `${clipsNumbered(others)} can go` }
  }
  // "The two goats, make the upright one shorter" names them for that alone.
  const isOnlyName = mention && start >= done && !/\p{L}/u.test(mention.left)
  const between = isOnlyName ? plain.slice(start + mention.clause.length, index) : ''
  return {
    start: isOnlyName ? start : index,
    end,
    told: between + clipsNumbered(inOrder(meant.flat())),
  }
}

/**
 * "The wide goat can go", "the old uprights of the goat and the roof", "the two goats, make the upright one shorter": where a
 * story is there in several shapes, a shape that is said of it means that clip alone. It is called by its number.
 */
export function withVersionsNumbered(message: string, clips: PresentPlan): string {
  const { shapes, titles, topics = [], said } = clips
  if (new Set(shapes).size < 2) return message
  const text = message.replaceAll(LISTED, 'the $<shape> $<name> ')
  const heard = said?.() ?? []
  const told: Told = {
    clips,
    said: titles.map((title, at) => tellingStemsIn([title, topics[at], heard[at]].join(' '))),
  }
  const plain = covered(text)
  let [done, end] = ['', 0]
  for (const match of plain.matchAll(SHAPED)) {
    const found = numberedAt(match, plain, end, told)
    if (!found || found.start < end) continue
    done += text.slice(end, found.start) + found.told
    end = found.end
  }
  return done + text.slice(end)
}
