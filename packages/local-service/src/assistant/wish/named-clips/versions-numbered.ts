import { isDeepStrictEqual } from 'node:util'

import { tellingStemsIn } from '../../../english/words.ts'
import { quotedIn, SHAPE, shapeIn } from '../../../requests/index.ts'
import { uncounted } from '../../../runs/clips/counted-titles.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { inOrder, placesAbout } from './clips-about.ts'
import { clipsNumbered } from './clips-described.ts'
import { tellingIn } from './telling-words.ts'

const CLIP = '(?:ones?|clips?|videos?|versions?)'
/** "The wide" goat, "the old uprights of" the goat, "the upright one", but not "the upright one with the goat" */
const SHAPED = new RegExp(
  String.raw`\b(?:the|my|our) (?:(?:old|current|present|two|three) )?(?<shape>${SHAPE})(?:(?<of>(?:s| ${CLIP}) of) |(?<one> (?:one|clip|video|version)\b)(?! (?:with|about|where|that|which|from|for|of)\b)| )`,
  'giu',
)
/** What was there once may be called like what is there now. */
const OF_BEFORE = /\b(?:back|again|before|was|were|restore|undo|missing|gone)\b/i
const CLAUSES = /(?<=[.,;:!?]\s+)|\s(?=but )/
const JOINT = /^(?:,? (?:and|plus|&) |, )(?=the |my |our )/i
const WORD = /^ ?(?:the |my |our )?([\p{L}\d'’-]+)/iu
const NAMING = new RegExp(
  String.raw`\b(?:the|my|our) (?:(?:two|three|both) )?(?!${SHAPE}\b)(?=\p{L})`,
  'giu',
)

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

/** The clip of which the last clause speaks that names any, where it names no other, and the clause if it says nothing else */
function mentionedLast(before: string, told: Told): { places: number[]; only: string } {
  const clause = before.split(CLAUSES).findLast((each) => each.search(NAMING) >= 0) ?? ''
  const names = [...clause.matchAll(NAMING)].map(({ 0: words, index }) => {
    const name = nameAt(clause.slice(index + words.length), told)
    return {
      ...name,
      left: clause.slice(0, index) + clause.slice(index + words.length + name.length),
    }
  })
  const [name, ...others] = names
  if (!name || others.some((each) => !isDeepStrictEqual(each.places, name.places)))
    return { places: [], only: '' }
  return { places: name.places, only: /\p{L}/u.test(name.left) ? '' : clause }
}

const covered = (text: string): string =>
  quotedIn(text).reduce(
    (all, { start, end }) => all.slice(0, start) + ' '.repeat(end - start) + all.slice(end),
    text,
  )

/**
 * "The wide goat can go", "the old uprights of the goat and the roof", "the two goats, make the upright one shorter": where a
 * story is there in several shapes, a shape that is said of it means that clip alone. It is called by its number.
 */
export function withVersionsNumbered(text: string, clips: PresentPlan): string {
  const { shapes = [], titles, topics = [], said } = clips
  if (new Set(shapes).size < 2) return text
  const heard = said?.() ?? []
  const told: Told = {
    clips,
    said: titles.map((title, at) => tellingStemsIn([title, topics[at], heard[at]].join(' '))),
  }
  const plain = covered(text)
  let [done, end] = ['', 0]
  for (const { 0: words, index, groups } of plain.matchAll(SHAPED)) {
    const from = index + words.length
    const [before = ''] = /[^.!?;]*$/.exec(plain.slice(0, from)) ?? []
    const [behind = ''] = /^[^.!?;]*/.exec(plain.slice(from)) ?? []
    if (index < end || OF_BEFORE.test(before + behind)) continue
    const mentioned = groups!.one ? mentionedLast(plain.slice(0, index), told) : undefined
    const names = groups!.of ? namesAt(behind, told) : mentioned ? [] : [nameAt(behind, told)]
    const places = mentioned ? [mentioned.places] : names.map((name) => name.places)
    const shape = shapeIn(groups!.shape!)
    const meant = places.map((all) => all.filter((at) => shapes[at] === shape))
    const isKnown = meant.every((own, at) => own.length === 1 && places[at]!.length > 1)
    if (!isKnown || meant.length === 0) continue
    const length = names.reduce((sum, name) => sum + name.length, 0)
    const [one = ''] = mentioned
      ? []
      : (/^ (?:one|clip|video|version)\b/i.exec(behind.slice(length)) ?? [])
    done +=
      text.slice(end, index).replace(mentioned?.only ?? '', '') +
      clipsNumbered(inOrder(meant.flat()))
    end = from + length + one.length
  }
  return done + text.slice(end)
}
