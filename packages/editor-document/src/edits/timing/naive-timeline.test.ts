/*
 * Checks the timeline edits against a much simpler model: rows of pieces with plain frame numbers.
 * At each step the project is read into such rows, a random edit is drawn together with the
 * matching change to the rows, and both are carried out. The edited project, read again, must
 * equal the changed rows, or the edit must throw where the rows refuse. The helpers in between
 * state the rules of the rows: how pieces settle, where a new one goes and how far a trim may
 * reach.
 */
import { expect, test } from 'vitest'

import { allLayers, type Composition, type TimelineItem } from '../../items/index.ts'
import { image, project, randomFrom, seconds, video } from '../../test-projects.ts'
import {
  type ItemPlacement,
  moveItemToRow,
  placeItem,
  type ProjectEdit,
  removeItems,
  setClipMedia,
  setItemSpeed,
  shiftItems,
  splitItem,
  trimItem,
} from '../index.ts'

const FRAME = seconds(1 / 30)
/** How long each medium lasts; a picture has no end. */
const MEDIA: Record<string, number> = { film: 900, other: 60, picture: Infinity }

/** All times in frames. */
type Piece = {
  id: string
  asset: string
  start: number
  length: number
  from: number
  speed: number
}
/**
 * Rows run from the bottom up, as the way a new row is inserted shows.
 */
type Row = { id: string; pieces: Piece[] }

const endOf = ({ start, length }: Piece) => start + length
const isMain = ({ id }: Row) => id === 'main'
const isPicture = ({ asset }: Piece) => asset === 'picture'

function rowsOf(edited: Composition): Row[] {
  return allLayers(edited).map(({ id, clips }) => ({ id, pieces: clips.map(pieceOf) }))
}

function pieceOf(item: TimelineItem): Piece {
  if (item.kind !== 'video' && item.kind !== 'image') throw new Error(`Unexpected ${item.kind}`)
  return {
    id: item.id,
    asset: item.kind === 'video' ? item.video.assetId : item.image.assetId,
    start: item.startTicks / FRAME,
    length: item.durationTicks / FRAME,
    from: item.contentInTicks / FRAME,
    speed: item.kind === 'video' ? (item.speed ?? 1) : 1,
  }
}

function itemOf({ id, asset, start, length, from, speed }: Piece): TimelineItem {
  // The source offset is given in ticks, while the item helpers take start and length in seconds,
  // hence the division by 30 below.
  const contentInTicks = from * FRAME
  return asset === 'picture'
    ? image(id, start / 30, length / 30, { contentInTicks })
    : video(id, start / 30, length / 30, { contentInTicks, speed, video: { assetId: asset } })
}

/**
 * The main row is a chain. Elsewhere some pieces stand fast, and each other one starts at the first
 * frame at which it fits, never before the one it followed.
 */
function settle(row: Row, fixed: readonly Piece[] = []): void {
  // The end of the last piece that was placed. Fixed pieces do not move it; they are avoided one
  // by one further down.
  let earliest = 0
  for (const piece of row.pieces) {
    if (isMain(row)) piece.start = earliest
    else if (fixed.includes(piece)) continue
    else piece.start = Math.max(piece.start, earliest)
    // Ends are exclusive, so two pieces that merely touch do not meet.
    const meets = (other: Piece) => piece.start < endOf(other) && other.start < endOf(piece)
    while (!isMain(row) && fixed.some(meets)) piece.start++
    earliest = endOf(piece)
  }
  // A piece that had to step past a fixed one may now start after it, so the order of the list has
  // to be restored.
  row.pieces.sort((one, other) => one.start - other.start)
}

function putInto(row: Row, piece: Piece, at: number): void {
  // A piece that starts exactly at the given time is not counted, so the new one goes before it.
  const before = row.pieces.filter(({ start }) => start < at).length
  row.pieces.splice(before, 0, piece)
  // Holds off the main row only. There, settling replaces it with the end of the piece before:
  // dropped at 60 into a clip of 0–90, the new one starts at 90.
  piece.start = at
  settle(row, [piece])
}

function rowFor(rows: Row[], placement: ItemPlacement): Row {
  if (placement.kind === 'layer') return rows.find(({ id }) => id === placement.layerId)!
  // Counts from the number of rows and skips ids in use: with main and layer-3 it tries 3, finds
  // it taken and settles on 4.
  let number = rows.length + 1
  while (rows.some(({ id }) => id === `layer-${number}`)) number++
  const created = { id: `layer-${number}`, pieces: [] }
  const next = rows.findIndex(({ id }) => id === placement.next)
  // Above means later in the list, so the new row goes right after its neighbour; below takes the
  // neighbour's index and moves it up.
  rows.splice(placement.side === 'above' ? next + 1 : next, 0, created)
  return created
}

function trim(row: Row, piece: Piece, edge: 'start' | 'end', at: number): boolean {
  const offset = at - piece.start
  if (edge === 'start') {
    // How many frames the start can move back before the source runs out: from 10 at speed 2
    // leaves 5.
    const room = isPicture(piece) ? Infinity : Math.floor(piece.from / piece.speed)
    // On the main row a start below 0 is fine, because settling chains the pieces from 0 again.
    if (offset < -room || offset >= piece.length || (at < 0 && !isMain(row))) return false
    piece.start = at
    piece.length -= offset
    // Timeline frames become source frames through the speed: 5 frames earlier at speed 2 go back
    // 10 in the source.
    piece.from += offset * piece.speed
  } else {
    const playable = Math.floor((MEDIA[piece.asset]! - piece.from) / piece.speed)
    // A piece that already lasts longer than the rounded-down rest of its source may keep its
    // length or lose some.
    if (offset < 1 || offset > Math.max(playable, piece.length)) return false
    piece.length = offset
  }
  // With every piece fixed, nothing makes room off the main row; the main row is chained again
  // regardless.
  settle(row, row.pieces)
  return true
}

/** The same step for the project and for the rows, which say by `false` that they refuse it. */
type Step = { edit: ProjectEdit; change: (row: Row, piece: Piece, rows: Row[]) => void | false }

/**
 * The rows given here are a copy from before the step. The change must work on the rows it is
 * handed, though indexes found here hold for both.
 */
function randomStep(random: (limit: number) => number, rows: Row[], id: string, newId: string) {
  const at = random(400)
  const row = rows.find(({ pieces }) => pieces.some((piece) => piece.id === id))!
  const index = row.pieces.findIndex((piece) => piece.id === id)
  const [before, after] = [row.pieces[index - 1], row.pieces[index + 1]]
  // From 30 frames before the start to well behind it, so that splits and trims also hit times
  // that must be refused.
  const near = row.pieces[index]!.start + random(150) - 30
  const next = rows[random(rows.length)]!.id
  const placement: ItemPlacement = random(4)
    ? { kind: 'layer', layerId: next }
    : { kind: 'newLayer', next, side: random(2) ? 'above' : 'below' }
  const ids = rows.flatMap(({ pieces }) => pieces.map((piece) => piece.id))
  // The chosen id comes first, so the list is not empty.
  const several = [id, ...ids.filter((other) => other !== id && random(4) === 0)]

  const steps: (() => Step)[] = [
    () => {
      const asset = ['film', 'picture'][random(2)]!
      const speed = asset === 'film' ? [0.5, 1, 2][random(3)]! : 1
      const piece = { id: newId, asset, start: at, length: 1 + random(90), from: random(60), speed }
      return {
        // The item is built when the edit runs, which is after the table has changed, so on the
        // main row it carries the start that the chain gave it.
        edit: (value) => placeItem(value, placement, itemOf(piece)),
        change: (_row, _piece, all) => putInto(rowFor(all, placement), piece, at),
      }
    },
    () => ({
      edit: (value) => removeItems(value, several),
      change: (_row, _piece, all) => {
        for (const each of all) {
          each.pieces = each.pieces.filter((piece) => !several.includes(piece.id))
          settle(each)
        }
      },
    }),
    () => ({
      edit: (value) => splitItem(value, id, Math.max(0, near) * FRAME, newId),
      change: (owner, piece) => {
        const offset = Math.max(0, near) - piece.start
        if (offset <= 0 || offset >= piece.length) return false
        // Must be worked out before the first half is shortened. Split 5 frames into a piece of 20
        // at speed 2, the rest has 15 frames and starts 10 further in the source.
        const rest = { length: piece.length - offset, from: piece.from + offset * piece.speed }
        owner.pieces.splice(index + 1, 0, { ...piece, ...rest, id: newId, start: near })
        piece.length = offset
      },
    }),
    () => {
      const edge = random(2) ? 'start' : 'end'
      // Off the main row a trimmed clip may come to lie over its neighbour. The table knows no such rows.
      const free = Math.min(after?.start ?? Infinity, Math.max(before ? endOf(before) : near, near))
      // On the main row the neighbours move along, so the time needs no limit there.
      const to = isMain(row) ? near : free
      const durationOf = (assetId: string) => MEDIA[assetId]! * FRAME
      return {
        edit: (value) => trimItem(value, id, edge, to * FRAME, durationOf),
        change: (owner, piece) => (trim(owner, piece, edge, to) ? undefined : false),
      }
    },
    () => {
      const speed = [0.5, 1, 2][random(3)]!
      return {
        edit: (value) => setItemSpeed(value, id, speed),
        change: (owner, piece) => {
          if (isPicture(piece)) return false
          // One frame at half speed would be a quarter of a frame at double speed and round to 0,
          // so one frame is kept.
          piece.length = Math.max(1, Math.round((piece.length * piece.speed) / speed))
          // A split or trim at half speed can leave half frames, such as 1.5, which speed 1 brings
          // back to a whole frame, here 2.
          if (speed === 1) piece.from = Math.round(piece.from)
          piece.speed = speed
          settle(owner, [piece])
        },
      }
    },
    () => ({
      edit: (value) => moveItemToRow(value, id, placement, at * FRAME),
      change: (owner, piece, all) => {
        owner.pieces.splice(index, 1)
        // The gap has to close before the new place is looked up. With a at 0–90 and b at 90–150,
        // moving a to 80 first brings b to 0, so a lands behind it; otherwise a would go back in
        // front.
        settle(owner)
        putInto(rowFor(all, placement), piece, at)
      },
    }),
    () => {
      const moving = rows.flatMap((each) => (isMain(each) ? [] : each.pieces))
      const starts = moving.filter((piece) => several.includes(piece.id)).map(({ start }) => start)
      // Keeps the earliest shifted piece from starting before 0: with one at 20, a draw of -70
      // becomes -20.
      const by = Math.max(random(200) - 100, -Math.min(...starts, 400))
      return {
        edit: (value) => shiftItems(value, several, by * FRAME),
        change: (_row, _piece, all) => {
          for (const each of all.filter((other) => !isMain(other))) {
            const shifted = each.pieces.filter((piece) => several.includes(piece.id))
            for (const piece of shifted) piece.start += by
            // The shifted pieces hold their new places and the others on the row make room, so the
            // shift must be complete before settling.
            settle(each, shifted)
          }
        },
      }
    },
    () => {
      const size = { width: 16, height: 9 }
      const media = { kind: 'video', assetId: 'other', hasAudio: false, ...size } as const
      const durationTicks = MEDIA.other! * FRAME
      return {
        edit: (value) => setClipMedia(value, id, { ...media, durationTicks }),
        change: (owner, piece) => {
          if (isPicture(piece)) return false
          // The new medium has 60 frames, so at speed 2 at most 30 can play. A shorter piece keeps
          // its length.
          const length = Math.min(piece.length, Math.floor(MEDIA.other! / piece.speed))
          Object.assign(piece, { asset: 'other', from: 0, length })
          // A piece can only get shorter here, so off the main row nobody has to move.
          settle(owner, owner.pieces)
        },
      }
    },
  ]
  return steps[random(steps.length)]!()
}

test('every edit leaves each clip where a plain table of frames says', () => {
  for (let seed = 1; seed <= 60; seed++) {
    const random = randomFrom(seed)
    let current = project({ main: [video('a', 0, 3), image('b', 3, 2)], row: [image('c', 1, 2)] })
    for (let step = 0; step < 40; step++) {
      // Read anew from the project at each step, so the table carries nothing over from earlier
      // ones.
      const rows = rowsOf(current)
      const ids = rows.flatMap(({ pieces }) => pieces.map(({ id }) => id))
      const id = ids[random(ids.length)]
      if (id === undefined) break
      const { edit, change } = randomStep(random, structuredClone(rows), id, `n${step}`)
      const row = rows.find(({ pieces }) => pieces.some((piece) => piece.id === id))!
      const piece = row.pieces.find((each) => each.id === id)!
      const place = `seed ${seed}, step ${step}`
      // The table goes first, since its answer decides whether the edit must throw. After a
      // refusal the project stays as it was for the next step.
      if (change(row, piece, rows) === false) {
        expect(() => edit(current), place).toThrow()
        continue
      }
      current = edit(current).project
      // A row that lost its last piece disappears from the project, except the main one.
      const left = rows.filter((each) => isMain(each) || each.pieces.length > 0)
      expect(rowsOf(current), place).toEqual(left)
    }
  }
})
