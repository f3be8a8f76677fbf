import { isDeepStrictEqual } from 'node:util'

import { type Asked, askedOf, isLength } from '../requests/index.ts'
import { type Brief, clipsThat, isMade, levelOf, looksOf, type PlannedClip } from '../runs/brief.ts'
import { lengthIn } from '../runs/spoken-length.ts'
import { areAlike, resultIn } from './clips-there.ts'
import { filled, REPLIES } from './replies.ts'
import type { Results, Wish } from './wish.ts'

const { those, plans } = REPLIES
const MOST_NAMES = 3
const MOST_BACK = 2

/** What tells a clip apart from others that are called alike: its shape, or else its length */
export function apartTold({ titles, shapes, lengthsMs = [] }: Results, at: number): string[] {
  const alike = [...titles.keys()].filter((each) => each !== at && titles[each] === titles[at])
  if (alike.length === 0) return []
  if (alike.every((each) => shapes[each] !== shapes[at])) return [REPLIES.shapes[shapes[at]!]]
  const length = lengthsMs[at] ? [lengthIn(lengthsMs[at])] : []
  return alike.some((each) => shapes[each] !== shapes[at])
    ? [REPLIES.shapes[shapes[at]!], ...length]
    : length
}

const nameIn = (results: Results, id: string): string => {
  const at = results.projectIds.indexOf(id)
  const [apart] = [apartTold(results, at).join(', ')]
  return `“${results.titles[at]}”${apart && ` (${apart})`}`
}

/** “The sea” and “The letter” (square) */
export const clipNames = (results: Results, ids: string[]): string =>
  new Intl.ListFormat('en').format(ids.map((id) => nameIn(results, id)))

/** Which of the clips that are there a plan changes: “The letter” and “The sea”. */
function namesOf(ids: string[], wish: Wish): string {
  const { projectIds = [] } = wish.results ?? {}
  const counts = { count: ids.length, all: projectIds.length }
  if (counts.count === counts.all && counts.all > 1)
    return counts.all === 2 ? those.both : filled(those.all, counts)
  if (counts.count > MOST_NAMES) return filled(those.some, counts)
  const names = ids.map((id) =>
    projectIds.includes(id) ? nameIn(wish.results!, id) : `“${resultIn(wish, id)?.title}”`,
  )
  return new Intl.ListFormat('en').format(names)
}

/** What has come back into a set of clips, and what has gone. */
export function setTold(before: string[], after: string[], results: Results): string {
  const told = (ids: string[]): string =>
    ids.length > MOST_BACK ? filled(those.many, { count: ids.length }) : clipNames(results, ids)
  const [back, gone] = [
    after.filter((id) => !before.includes(id)),
    before.filter((id) => !after.includes(id)),
  ]
  if (back.length + gone.length === 0) return REPLIES.sets.ordered
  const text = back.length === 0 ? 'out' : gone.length > 0 ? 'swapped' : 'back'
  return filled(REPLIES.sets[text], { back: told(back), gone: told(gone) })
}

/** What else a plan may change, and tells in its own words */
const restOf = ({ places, isPauseless, isRetakeless }: Asked) => [places, isPauseless, isRetakeless]

type Look = Pick<PlannedClip, 'aspect' | 'lasting' | 'cut' | 'isBeside'>

/** Whoever reads "from … to …" expects all that is said between them. */
const gapsTold = ({ parts }: NonNullable<Look['cut']>): string[] => {
  const count = parts.length - 1
  return count > 0 ? [filled(those[count > 1 ? 'gaps' : 'gap'], { count })] : []
}

/** Where a clip begins and ends isn't known before it was made shorter, too. */
const cutTold = (cut: NonNullable<Look['cut']>, lasting?: string): string[] =>
  lasting && cut.without ? [cut.without] : [cut.told, ...gapsTold(cut)]

/**
 * Clips that look alike are told together: “The letter” and “The sea”, wide; “The end”, square. One that comes
 * beside the old one isn't told with one that takes its place.
 */
function toldTogether(
  looks: Look[],
  isReshaped: boolean,
  tell: (places: number[], look: string[]) => string,
): string[] {
  const toldOf = ({ aspect, lasting, cut }: Look, count: number): string[] => [
    ...(cut ? cutTold(cut, lasting) : []),
    ...(lasting ? [filled(those[count > 1 ? 'lengths' : 'length'], { length: lasting })] : []),
    ...(aspect && isReshaped ? [REPLIES.shapes[aspect]] : []),
  ]
  const alike = Map.groupBy(looks.keys(), (at) =>
    [...toldOf(looks[at]!, 1), looks[at]!.isBeside ?? false].join(),
  )
  return [...alike.values()].map((places) =>
    tell(places, toldOf(looks[places[0]!]!, places.length)),
  )
}

/** Which new clips of a plan differ from the others: "one of them square". */
export function ownLooksTold({ clips = [] }: Pick<Brief, 'clips'>): string {
  const looks = clips.filter(({ becomes }) => becomes === 'new')
  const toldOf = ({ length }: number[], look: string[]): string =>
    look.length === 0
      ? ''
      : filled(plans.look, { number: length === 1 ? 'one' : length, look: look.join(', ') })
  return toldTogether(looks, true, toldOf).join('')
}

/**
 * Which of the clips that are there a plan changes, and what of them: “The letter”, square. Nothing
 * where others may take their place.
 */
export function clipsTold(brief: Brief, asMade: Brief, wish: Wish): string | undefined {
  const ids = clipsThat(brief, 'changed')
  if (ids.length === 0) return undefined
  const [asked, before] = [askedOf(brief.request), askedOf(asMade.request)]
  // Where a clip begins and ends is all there is to tell of one that is cut anew.
  const isCut = looksOf(brief).some(({ cut }) => cut)
  if (!isCut && !isDeepStrictEqual(restOf(asked), restOf(before))) return undefined
  const areBeside = brief.clips!.filter(isMade).map((clip) => clip.isBeside ?? false)
  const looks = ids.map((_, at): Look => {
    const { aspect, lasting, isAsLong, cut } = looksOf(brief)[at]!
    const length = isAsLong ? undefined : (lasting ?? asked.length?.phrase)
    return { aspect, lasting: length, cut, isBeside: areBeside[at] }
  })
  const isReshaped = looksOf(asMade).some(({ aspect }, at) => aspect !== looks[at]!.aspect)
  // Whoever gets another shape is to know what becomes of the one that there is.
  const endOf = (places: number[]): string[] => {
    const old = places.every((at) => areBeside[at]) ? those.beside : those.instead
    const isOfOne = new Set(places.map((at) => ids[at])).size === 1
    return isReshaped || old === those.beside ? [old[isOfOne ? 'one' : 'many']] : []
  }
  const isOfAll = areAlike(areBeside.slice(0, ids.length))
  const toldOf = (places: number[], look: string[]): string => {
    // A clip that gets two shapes is named once.
    const named = places.map((at) => ids[at]!).filter((id, at) => ids.indexOf(id) === places[at])
    const names = named.length > 0 ? [namesOf(named, wish)] : []
    return [...names, ...look, ...(isOfAll ? [] : endOf(places))].join(', ')
  }
  const way = levelOf(brief)
  // What stays out of new ones is said of those.
  const isOfOthers = looks.every((look) => look.cut)
  const isAsBefore = asked.without?.phrase === before.without?.phrase
  const cut = isOfOthers || isAsBefore ? undefined : asked.without?.phrase
  const isAsMade =
    !cut &&
    !isReshaped &&
    way === levelOf(asMade) &&
    looks.every(({ lasting, cut }) => (lasting ?? cut) === undefined)
  // "I need 5 altogether" changes none of the three that are there.
  if (isAsMade && ids.length < brief.outputs) return undefined
  return [
    toldTogether(looks, isReshaped, toldOf).join('; '),
    ...(isOfAll ? endOf([...ids.keys()]) : []),
    ...(way === levelOf(asMade) ? [] : [REPLIES.ways[way]]),
  ]
    .join(', ')
    .concat(cut ? filled(plans.without, { topic: cut }) : '')
}

/** Which of the clips that are there a plan does away with: nobody pays for that without knowing. */
export function goneTold(brief: Brief, wish: Wish): string {
  const { projectIds = [] } = wish.results ?? {}
  const gone = clipsThat(brief, 'replaced').filter((id) => projectIds.includes(id))
  if (gone.length === 0) return ''
  const isReplaced = brief.outputs > clipsThat(brief, 'changed').length
  return filled(those[isReplaced ? 'replaced' : 'gone'], { names: namesOf(gone, wish) })
}

/** Which clips come back by a plan that makes others, too */
export function backTold({ clips = [] }: Pick<Brief, 'clips'>, titleOf: (id: string) => string) {
  const names = clips.flatMap(({ projectId = '', isBack }) =>
    isBack ? `“${titleOf(projectId)}”` : [],
  )
  return names.length > 0
    ? filled(those.back, { names: new Intl.ListFormat('en').format(names) })
    : ''
}

/**
 * What is said where a plan would change nothing: what the message wants beside, or where it is done
 * by hand, since nothing here comes closer to it.
 */
export function stayingTold(brief: Brief, wish: Wish, remarks: string[]): string {
  const { aspect, level, length } = wish.latest?.said.looks ?? {}
  const isAnswered = remarks.length > 0 || aspect !== undefined || level !== undefined
  const tool = isAnswered ? [] : [filled(REPLIES.tools.cut, { result: REPLIES.anyResult })]
  const shape = REPLIES.shapes[brief.format.aspect]
  const shaped = aspect ? [filled(REPLIES.shapedAlready, { shape })] : []
  const isMeasured = wish.latest?.said.passages.some(isLength)
  const told = length === 'more' ? REPLIES.whole : isMeasured ? REPLIES.same : REPLIES.stays
  return [...shaped, told, ...remarks, ...(isMeasured ? [] : tool)].join(' ')
}
