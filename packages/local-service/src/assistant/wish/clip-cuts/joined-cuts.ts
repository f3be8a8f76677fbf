import { clipsJoinedIn } from '@kavrix/service-records'

import { messageLineOf, ordersSaidIn } from '../../../requests/index.ts'
import { type ShownPart, toldPartsOf } from '../../../runs/record/taken.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { isPutTogether } from '../clips-together/put-together.ts'
import { mentionedIn } from '../clips-wanted/back/those-back.ts'
import { namesSaidIn } from '../clips-wanted/named/names-said.ts'
import { wishWith } from '../clips-wanted/plan-wanted.ts'
import type { Entry } from '../clips-wanted/there/planned-clips.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { joinedPlans } from '../open-plan/joined-plans.ts'
import { asChange } from '../open-plan/open-plan.ts'
import { planOfSet } from '../open-plan/several-orders.ts'
import { formOf, type Latest, type Wish } from '../wish.ts'
import { clipCutsIn } from './clip-cuts.ts'
import type { ClipCut, SpokenClip } from './cut-told.ts'
import { isOrder } from './orders-beside.ts'

const IT = /\b(?:it|(?:that|this) (?:one|clip|video))\b/i

const KIND = /\b(?:the|that|my|our) (?:summary|teaser|trailer|compilation|best[- ]of)\b/i
/** "The long video with the drone and the cook" */
const VIDEO = /\b(?:the|that|my|our) (?:[\p{L}-]+ ){1,2}(?:video|film)\b/giu

/** The clip that was put together, and of whose sentences a message speaks, with all that calls it there */
function joinedMeant(
  there: Wish,
  { said }: Latest,
  facts: Facts,
): { id: string; names: string[] } | undefined {
  const { projectIds } = there.results!
  const clips = presentOf(there, facts)
  const { names, places } = namesSaidIn(said, clips)
  const isTogether = (at: number): boolean => isPutTogether(projectIds[at]!, facts)
  const marked = names.map((name) => ({ text: name.text, places: places.get(name)! }))
  // "Out of clip 2" is said of no other one.
  const isOfSingle = marked.some(
    (name) =>
      name.places.length > 0 && tellingIn(name.text).length === 0 && !name.places.some(isTogether),
  )
  if (isOfSingle) return undefined
  const videos = (said.text.match(VIDEO) ?? []).map((text) => {
    return { text, places: placesNamed(text, clips) }
  })
  const called = [...marked, ...mentionedIn(said.text, clips), ...videos].filter(
    (name) => name.places.length === 1 && isTogether(name.places[0]!),
  )
  const [id, other] = new Set(called.map((name) => projectIds[name.places[0]!]!))
  if (id) return other ? undefined : { id, names: called.map(({ text }) => text) }
  const [single, ...others] = projectIds.filter((each) => isPutTogether(each, facts))
  if (single && others.length === 0 && KIND.test(said.text)) return { id: single, names: [] }
  // "I like it. Please take the sentence with the tea out of it"
  const [last, ...more] = there.newest?.filter((each) => projectIds.includes(each)) ?? []
  const isOfLast = IT.test(said.text) && last && more.length === 0 && isPutTogether(last, facts)
  return isOfLast ? { id: last, names: [] } : undefined
}

const spokenIn = (piece: ShownPart[], at: number, facts: Facts): SpokenClip => ({
  projectId: String(at),
  name: '',
  sentences: (facts.spokenAround(toldPartsOf(piece)) ?? []).filter(({ isThere }) => isThere),
  isSpokenOf: true,
})

/** Such a clip with what it is to show from now on */
type JoinedCut = { projectId: string; cut: ClipCut['cut']; latest: Latest }

/** What is left of a clip that was put together, once a message has taken something of it out; nothing where it doesn't */
function joinedCutIn(there: Wish, order: string, facts: Facts): JoinedCut | undefined {
  const latest = changedWish(there, order, facts).latest!
  const meant = joinedMeant(there, latest, facts)
  if (!meant) return undefined
  const pieces = clipsJoinedIn(facts.shownIn(meant.id))
  const clips = pieces.map((piece, at) => spokenIn(piece, at, facts))
  if (clips.some(({ sentences }) => sentences.length === 0)) return undefined
  const line = meant.names.reduce(
    (left, name) => left.replace(name, ' '.repeat(name.length)),
    latest.said.text,
  )
  const { cuts, isSame } = clipCutsIn(line, clips, [])
  if (isSame) return undefined
  const parts = pieces.flatMap((piece, place) => {
    const cut = cuts.find(({ projectId }) => projectId === String(place))?.cut
    const { mediaId } = piece[0]!
    const [first, ...others] = cut?.parts.map((part): ShownPart => ({ mediaId, ...part })) ?? piece
    return [{ ...first!, ...(place > 0 && { isJoint: true as const }) }, ...others]
  })
  const told = cuts.map(({ cut }) => cut.told).join(', ')
  return { projectId: meant.id, cut: { parts, told }, latest }
}

/**
 * "Take the sentence with the tea out of the long one", which was put together of others: it shows all else of them as
 * before. What else is ordered is planned with it.
 */
export function wishOfJoinedCut(
  there: Wish,
  text: string,
  facts: Facts,
  wishAfter: (there: Wish, order: string) => Wish,
): Wish | undefined {
  if (!there.isDone || !there.results || formOf(there) !== 'clips') return undefined
  const { projectIds, shapes } = there.results
  if (!projectIds.some((id) => isPutTogether(id, facts))) return undefined
  const orders = ordersSaidIn(messageLineOf(text), presentOf(there, facts).present)
  const cuts = orders.map((order) => joinedCutIn(there, order, facts))
  const [own, another] = cuts.filter((each) => each !== undefined)
  if (!own || another) return undefined
  const entries = projectIds.map((projectId, at): Entry =>
    projectId === own.projectId
      ? { projectId, becomes: 'changed', aspect: shapes[at]!, isAsLong: true, cut: own.cut }
      : { projectId, becomes: 'kept' },
  )
  const latest = { ...asChange(own.latest), isByHand: false }
  const plan = wishWith({ ...there, clips: undefined }, entries, [], latest, facts)
  const beside = orders
    .filter((order, at) => !cuts[at] && isOrder(changedWish(there, order, facts).latest!))
    .join(' ')
  const next = beside ? wishAfter(there, beside) : undefined
  const others = next?.isArranged ? planOfSet(there, next) : next
  const whole = others?.clips ? joinedPlans(plan, others, facts) : plan
  const undone = others?.clips ? others.latest?.undone : beside ? [beside] : undefined
  return { ...whole, latest: { ...plan.latest!, undone } }
}
