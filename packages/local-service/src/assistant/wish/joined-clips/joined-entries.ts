import { isDeepStrictEqual } from 'node:util'

import { type Aspect, partsTogether } from '@kavrix/service-records'

import { lengthOf, USUAL_LENGTHS } from '../../../choosing/index.ts'
import { SHAPE } from '../../../requests/index.ts'
import { isMade, type JoinedClip, type PlannedClip } from '../../../runs/brief.ts'
import { filled, REPLIES } from '../../replies.ts'
import { type Clause, clausesSaid } from '../clips-together/clauses-said.ts'
import { namesSaidIn } from '../clips-together/names-said.ts'
import { shapesWanted } from '../clips-together/shapes-wanted.ts'
import { withStoriesSaid } from '../clips-together/stories-said.ts'
import { lengthIn } from '../clips-together/stories-together.ts'
import { lengthWanted } from '../clips-together/together-wish.ts'
import type { Entry } from '../clips-wanted/there/planned-clips.ts'
import type { Facts } from '../facts.ts'
import { keepsPresent } from '../finished-clips/versions-kept.ts'
import { changedWish } from '../message/changed-wish.ts'
import type { Wish } from '../wish.ts'
import { piecesAfter } from './pieces-after.ts'
import type { Pieces } from './pieces-known.ts'

/** What an open plan makes of a clip */
export const plannedFor = (id: string, { isDone, clips = [] }: Wish): PlannedClip[] =>
  isDone ? [] : clips.filter(({ projectId, becomes }) => projectId === id && becomes === 'changed')

const SHAPED = new RegExp(String.raw`\b${SHAPE}\b`, 'i')

/** The shapes that a text wants a clip in, and whether the one that is there stays as it is beside these */
function shapesAfter(inside: string, pieces: Pieces, there: Wish, plan: Wish, facts: Facts) {
  const { said } = changedWish(there, inside, facts).latest!
  const { projectIds, shapes } = there.results!
  const own = shapes[projectIds.indexOf(pieces.id)]!
  const before = plannedFor(pieces.id, plan)
  const ofPlan = plan.aspect === 'own' ? undefined : plan.aspect
  const planned = before.map(({ aspect = ofPlan }) => aspect ?? own)
  const wanted = shapesWanted(said, planned.length > 0 ? planned : [own])
  const others = wanted.filter((aspect) => aspect !== own)
  // "Without the goat, and square, too" is said of both, and "also square, but without the goat" only of that one.
  const first = inside.slice(0, inside.search(SHAPED))
  const isOfBoth = piecesAfter(first, pieces) !== undefined || lengthIn(first) !== undefined
  const isStaying =
    before.length > 0
      ? before.some(({ isBeside }) => isBeside) && !wanted.includes(own)
      : wanted.includes(own) && !isOfBoth
  const isBeside = others.length > 0 && (isStaying || keepsPresent(inside))
  return { aspects: isBeside ? others : wanted, isBeside }
}

/** "Also in square", beside a plan that makes nothing else than this clip */
const isOnlyOfShape = (inside: string, { id, names }: Pieces, plan: Wish): boolean =>
  SHAPED.test(inside) &&
  plannedFor(id, plan).length > 0 &&
  plan.clips!.filter(isMade).every(({ projectId }) => projectId === id) &&
  clausesSaid(inside).every((clause) => namesSaidIn(clause, names).length === 0)

/** What brings something in, whatever else it says */
const ADDING = /\b(?:add|put|include|insert|need\w*|want|with|also|too|as well|plus|for|by)\b/i

/** What of a text may name a story that no clip shows yet: "the roof out, the van instead" */
function addingIn(inside: string): string {
  const clauses = clausesSaid(inside)
  const isExchanged = clauses.some(({ role }) => role === 'out' || role === 'not')
  const isAdding = ({ role, text }: Clause): boolean =>
    role !== 'out' && (ADDING.test(text) || (role === 'open' ? isExchanged : role !== 'not'))
  return clauses.flatMap((clause) => (isAdding(clause) ? clause.text : [])).join(', ')
}

const TOO_LONG = /\btoo long\b/i

const isLong = ({ parts, sought }: JoinedClip): boolean =>
  sought !== undefined && parts.some((story) => lengthOf(story) > USUAL_LENGTHS.clip.mostMs)

/**
 * What a text makes of a clip that was put together, by what it says of its inside. Nothing where it says none of that.
 */
export function joinedEntries(
  inside: string,
  known: Pieces,
  there: Wish,
  plan: Wish,
  facts: Facts,
  isCopy: boolean,
): Entry[] | undefined {
  const base = { ...there, clips: [] }
  const all = withStoriesSaid(known, addingIn(inside), base, facts)
  const pieces = { ...known, ...all, names: { ...all.names, topics: known.names.topics } }
  const after = piecesAfter(inside, pieces)
  const joins = (after ?? pieces.usual).map((at) => pieces.joins[at]!)
  const { said } = changedWish(there, inside, facts).latest!
  // "Too long, drop the roof" tells how it becomes shorter.
  const isShortened = joins.length < pieces.count && TOO_LONG.test(inside)
  const told =
    lengthIn(inside) ?? (isShortened ? undefined : lengthWanted(said, joins, there, facts))
  if (!after && !told && !isOnlyOfShape(inside, pieces, plan)) return undefined
  const { id: projectId } = pieces
  const lasting = told ?? plannedFor(projectId, plan)[0]?.lasting
  const length = lasting ? { lasting } : { isAsLong: true }
  const { aspects, isBeside: isStaying } = shapesAfter(inside, pieces, there, plan, facts)
  const isBeside = isStaying || isCopy
  // Of a long story, somebody has still to choose what is shown.
  if (joins.some(isLong)) {
    const news = aspects.map((aspect: Aspect): Entry => ({
      becomes: 'joined',
      joins,
      aspect,
      ...length,
    }))
    return [{ projectId, becomes: isBeside ? 'kept' : 'replaced' }, ...news]
  }
  const parts = partsTogether(joins.map((each) => each.parts))
  const quotes = new Intl.ListFormat('en').format(joins.map(({ title }) => `“${title}”`))
  const isAsShown = isDeepStrictEqual(parts, facts.shownIn(projectId))
  const cut = isAsShown ? undefined : { parts, told: filled(REPLIES.those.cutWith, { quotes }) }
  const own = there.results!.shapes[there.results!.projectIds.indexOf(projectId)]
  if (!cut && !lasting && aspects.every((aspect) => aspect === own))
    return [{ projectId, becomes: 'kept' }]
  return aspects.map((aspect): Entry => ({
    projectId,
    becomes: 'changed',
    aspect,
    ...length,
    ...(cut && { cut }),
    ...(isBeside && { isBeside }),
  }))
}
