import { isDeepStrictEqual } from 'node:util'

import { type Aspect, partsTogether } from '@kavrix/service-records'

import { lengthOf, USUAL_LENGTHS } from '../../../choosing/index.ts'
import { SHAPE, shapeOfPlace, shapesOfEachIn } from '../../../requests/index.ts'
import { type JoinedClip } from '../../../runs/brief.ts'
import { filled, REPLIES } from '../../replies.ts'
import { clausesSaid } from '../clips-together/clauses-said.ts'
import { lengthIn, lengthWanted } from '../clips-together/length-wanted.ts'
import { namesSaidIn } from '../clips-together/names-said.ts'
import { shapesWanted } from '../clips-together/shapes-wanted.ts'
import type { Entry } from '../clips-wanted/there/planned-clips.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { keepsPresent } from '../finished-clips/versions-kept.ts'
import { changedWish } from '../message/changed-wish.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import type { Wish } from '../wish.ts'
import type { Joined } from './joined-known.ts'
import { joinsAfter } from './joins-after.ts'
import { piecesAfter } from './pieces-after.ts'
import type { Pieces } from './pieces-known.ts'
import { piecesLastingIn, withPiecesLasting } from './pieces-lasting.ts'

const SHAPED = new RegExp(String.raw`\b${SHAPE}\b`, 'i')

/** The shapes that a text wants such a clip in, and whether a finished one stays as it is beside these */
function shapesAfter(inside: string, joined: Joined, pieces: Pieces, plan: Wish, facts: Facts) {
  const there = thereIn(plan)
  const { said } = changedWish(joined.isFinished ? there! : plan, inside, facts).latest!
  const wanted = shapesWanted(said, joined.aspects)
  if (!joined.isFinished) return { aspects: wanted, isBeside: false }
  const { projectIds, shapes } = there!.results!
  const own = shapes[projectIds.indexOf(joined.id)]!
  const others = wanted.filter((aspect) => aspect !== own)
  // "Without the goat, and square, too" is said of both, and "also square, but without the goat" only of that one.
  const first = inside.slice(0, inside.search(SHAPED))
  const isOfBoth = piecesAfter(first, pieces) !== undefined || lengthIn(first) !== undefined
  const isStaying =
    joined.planned.length > 0
      ? joined.planned.some(({ isBeside }) => isBeside) && !wanted.includes(own)
      : wanted.includes(own) && !isOfBoth
  const isBeside = others.length > 0 && (isStaying || keepsPresent(inside))
  return { aspects: isBeside ? others : wanted, isBeside }
}

/** "Also in square", said of a clip that a plan makes, and of nothing else */
function isOnlyOfShape(inside: string, { planned }: Joined, { names }: Pieces): boolean {
  const isShaped =
    SHAPED.test(inside) || shapeOfPlace(inside) !== undefined || shapesOfEachIn(inside).length > 0
  return (
    isShaped &&
    planned.length > 0 &&
    clausesSaid(inside).every((clause) =>
      namesSaidIn(clause, names).every((name) => placesNamed(name.text, names).length === 0),
    )
  )
}

const TOO_LONG = /\btoo long\b|\bdrags?\b/i

/** Whether somebody has still to choose what is shown of it */
const isOpen = ({ parts, sought }: JoinedClip): boolean =>
  sought !== undefined &&
  (parts.length === 0 || parts.some((story) => lengthOf(story) > USUAL_LENGTHS.clip.mostMs))

/** A finished clip that shows just this from now on; `cutTold` tells which of its sentences go */
function finishedEntries(
  projectId: string,
  together: Entry[],
  cutTold: string | undefined,
  isBeside: boolean,
  { results }: Wish,
  facts: Facts,
): Entry[] {
  const [{ joins = [], lasting } = {}] = together as Partial<Entry>[]
  const parts = partsTogether(joins.map((each) => each.parts))
  const quotes = new Intl.ListFormat('en').format(joins.map(({ title }) => `“${title}”`))
  const isAsShown = isDeepStrictEqual(parts, facts.shownIn(projectId))
  const told = cutTold ?? filled(REPLIES.those.cutWith, { quotes })
  const own = results!.shapes[results!.projectIds.indexOf(projectId)]
  if (isAsShown && !lasting && together.every(({ aspect }) => aspect === own))
    return [{ projectId, becomes: 'kept' }]
  return together.map(({ aspect, isAsLong }): Entry => ({
    projectId,
    becomes: 'changed',
    aspect,
    ...(lasting ? { lasting } : { isAsLong }),
    ...(!isAsShown && { cut: { parts, told } }),
    ...(isBeside && { isBeside }),
  }))
}

/** What a text makes of such a clip, by what it says of its inside; `unknown` where that is of no sentence there. Nothing where it says none of that. */
export function joinedEntries(
  text: string,
  joined: Joined,
  known: Pieces,
  plan: Wish,
  facts: Facts,
  { isCopy, isOnly }: { isCopy: boolean; isOnly: boolean },
): Entry[] | 'unknown' | undefined {
  const { planned, compilation, isFinished, lasting: before } = joined
  const there = thereIn(plan)
  const base = isFinished ? there! : plan
  const ofPieces = piecesLastingIn(text, known, base, facts)
  const inside = ofPieces.left
  const after = joinsAfter(inside, known, facts)
  if (after === 'unknown') return after
  const shown = after?.joins ?? known.usual.map((at) => known.joins[at]!)
  const joins = withPiecesLasting(shown, ofPieces, facts)
  const told = ofPieces.lasting.size > 0 ? { told: after?.told } : after
  const { said } = changedWish(base, inside, facts).latest!
  // "Too long, drop the roof" tells how it becomes shorter.
  const isShortened = joins.length < known.usual.length && TOO_LONG.test(inside)
  const wanted =
    lengthIn(inside) ?? (isShortened ? undefined : lengthWanted(said, joins, base, facts, before))
  if (!told && !wanted && !(isOnly && isOnlyOfShape(inside, joined, known))) return undefined
  // Without a further one, a single finished clip is there already.
  if (told && !isFinished && there && joins.length < 2) return planned
  const lasting = wanted ?? before
  const shaped = shapesAfter(inside, joined, known, plan, facts)
  const look = lasting ? { lasting } : { isAsLong: true as const }
  const isBeside = shaped.isBeside || isCopy
  const together = shaped.aspects.map((aspect: Aspect): Entry => {
    return { becomes: 'joined', joins, aspect, ...look, ...(compilation && { compilation }) }
  })
  if (!isFinished) return together
  // A summary is called so whatever it shows.
  return joins.some(isOpen) || (told && compilation)
    ? [{ projectId: joined.id, becomes: isBeside ? 'kept' : 'replaced' }, ...together]
    : finishedEntries(joined.id, together, told?.told, isBeside, there!, facts)
}
