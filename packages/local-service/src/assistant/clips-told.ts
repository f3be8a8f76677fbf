import { isDeepStrictEqual } from 'node:util'

import { type Asked, askedOf } from '../requests/index.ts'
import { type Brief, levelOf, type PlannedClip } from '../runs/brief.ts'
import { filled, REPLIES } from './replies.ts'
import type { Results, Wish } from './wish.ts'

const { those } = REPLIES
const MOST_NAMES = 3
const NONE: Results = { projectIds: [], titles: [], shapes: [] }

const titleOf = (id: string, { projectIds, titles }: Results = NONE): string | undefined =>
  titles[projectIds.indexOf(id)]

/** Which of the clips that are there a plan changes: “The letter” and “The sea”. */
function namesOf(ids: string[], { results, from }: Wish): string {
  const { projectIds = [] } = results ?? {}
  const counts = { count: ids.length, all: projectIds.length }
  if (counts.count === counts.all && counts.all > 1)
    return counts.all === 2 ? those.both : filled(those.all, counts)
  if (counts.count > MOST_NAMES) return filled(those.some, counts)
  const names = ids.map((id) => `“${titleOf(id, results) ?? titleOf(id, from?.results)}”`)
  return new Intl.ListFormat('en').format(names)
}

/** What else a plan may change: clips that hold what is to stay out from now on give way to others. */
const restOf = ({ without, places, isPauseless, isRetakeless }: Asked) => [
  without?.phrase,
  places,
  isPauseless,
  isRetakeless,
]

/**
 * Which of the clips that are there a plan changes, and what of them: “The letter”, square. Nothing
 * where it may make others, too.
 */
export function clipsTold(brief: Brief, asMade: Brief, wish: Wish): string | undefined {
  const changed = (brief.clips ?? []).filter(({ becomes }) => becomes === 'changed')
  if (changed.length === 0 || changed.length < brief.outputs) return undefined
  const [asked, before] = [askedOf(brief.request), askedOf(asMade.request)]
  if (!isDeepStrictEqual(restOf(asked), restOf(before))) return undefined
  const { length } = asked
  const isOfLength = length !== undefined && !changed.every(({ isAsLong }) => isAsLong)
  const { aspect } = brief.format
  const way = levelOf(brief)
  const ids = changed.map(({ projectId }) => projectId)
  return [
    namesOf(ids, wish),
    ...(isOfLength
      ? [filled(ids.length > 1 ? those.lengths : those.length, { length: length.phrase })]
      : []),
    ...(aspect === asMade.format.aspect ? [] : [REPLIES.shapes[aspect]]),
    ...(way === levelOf(asMade) ? [] : [REPLIES.ways[way]]),
  ].join(', ')
}

/** Which of the clips that are there a plan does away with: nobody pays for that without knowing. */
export function goneTold({ clips = [], outputs }: Brief, wish: Wish): string {
  const { projectIds = [] } = wish.results ?? {}
  const idsThat = (end: PlannedClip['becomes']): string[] =>
    clips.flatMap(({ projectId, becomes }) => (becomes === end ? projectId : []))
  const gone = idsThat('replaced').filter((id) => projectIds.includes(id))
  if (gone.length === 0) return ''
  const isReplaced = outputs > idsThat('changed').length
  return filled(those[isReplaced ? 'replaced' : 'gone'], { names: namesOf(gone, wish) })
}

/**
 * What is said where a plan would change nothing: what the message wants beside, or where it is done
 * by hand, since nothing here comes closer to it.
 */
export function stayingTold({ clips = [], format }: Brief, wish: Wish, remarks: string[]): string {
  const isFewer = clips.some(({ becomes }) => becomes === 'replaced')
  const byHand = REPLIES.tools[isFewer ? 'delete' : 'cut']
  const { aspect, level } = wish.latest?.said.looks ?? {}
  const isAnswered = remarks.length > 0 || aspect !== undefined || level !== undefined
  const tool = isAnswered ? [] : [filled(byHand, { result: REPLIES.anyResult })]
  const shape = REPLIES.shapes[format.aspect]
  const shaped = aspect ? [filled(REPLIES.shapedAlready, { shape })] : []
  return [...shaped, REPLIES.stays, ...remarks, ...tool].join(' ')
}
