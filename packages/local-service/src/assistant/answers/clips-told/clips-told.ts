import { isLength } from '../../../requests/index.ts'
import type { Brief } from '../../../runs/brief.ts'
import { lengthIn } from '../../../runs/foresight/spoken-length.ts'
import { filled, REPLIES } from '../../replies.ts'
import type { Results } from '../../wish/facts.ts'
import { resultIn } from '../../wish/finished-clips/clips-there.ts'
import type { Wish } from '../../wish/wish.ts'

const { those } = REPLIES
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

/** “The sea” (square) is still there. */
export const clipsStillTold = (results: Results, ids: string[]): string =>
  filled(REPLIES.clips.still[ids.length === 1 ? 'one' : 'many'], {
    titles: clipNames(results, ids),
  })

/** “The sea” stays as it is, though somebody wants it to change: its film was deleted. */
export function filmlessTold({ results, before }: Wish, ids: string[]): string[] {
  const there = results ?? before?.results
  const known = ids.filter((id) => there?.projectIds.includes(id))
  if (!there || known.length === 0) return []
  const text = REPLIES.clips.filmless[known.length === 1 ? 'one' : 'many']
  return [filled(text, { titles: clipNames(there, known) })]
}

/** All clips that there are, as far as anybody reads their names */
export const namesOfAll = (results: Results): string =>
  results.projectIds.length > MOST_NAMES
    ? filled(those.many, { count: results.projectIds.length })
    : clipNames(results, results.projectIds)

/** Which of the clips that are there a plan does something with: “The letter” and “The sea” */
export function namesOf(ids: string[], wish: Wish): string {
  const { projectIds = [] } = wish.results ?? {}
  const [left, ...others] = projectIds.filter((id) => !ids.includes(id))
  const counts = { count: ids.length, all: projectIds.length }
  if (counts.count === counts.all && counts.all > 1)
    return counts.all === 2 ? those.both : filled(those.all, counts)
  if (counts.count > MOST_NAMES)
    return left && others.length === 0
      ? filled(those.allBut, { name: nameIn(wish.results!, left) })
      : filled(those.some, counts)
  const names = ids.map((id) =>
    projectIds.includes(id) ? nameIn(wish.results!, id) : `“${resultIn(wish, id)?.title}”`,
  )
  return new Intl.ListFormat('en').format(names)
}

/** What has come back into a set of clips, what has gone, and whether the others stand in another order. */
export function setTold(before: string[], after: string[], results: Results): string {
  const told = (ids: string[]): string =>
    ids.length > MOST_BACK ? filled(those.many, { count: ids.length }) : clipNames(results, ids)
  const [back, gone] = [
    after.filter((id) => !before.includes(id)),
    before.filter((id) => !after.includes(id)),
  ]
  if (back.length + gone.length === 0) return REPLIES.sets.ordered
  const text = back.length === 0 ? 'out' : gone.length > 0 ? 'swapped' : 'back'
  const set = filled(REPLIES.sets[text], { back: told(back), gone: told(gone) })
  const left = before.filter((id) => after.includes(id))
  const isOrdered = after.filter((id) => left.includes(id)).some((id, at) => id !== left[at])
  return isOrdered ? `${set} ${REPLIES.sets.orderedToo}` : set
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
