/*
 * Produces random documents and edits for the store tests, along with a check that videos start on
 * whole frames. Callers pass the source of random numbers, so the same seed gives the same run as
 * long as the order of draws is kept. The edit makers look at a given project to pick items, rows
 * and times, and return a function that does the work later. They do not make sure that an edit is
 * possible; many are meant to be refused with a plain error.
 */
import { expect } from 'vitest'

import type { EditorDocument } from '../../document/index.ts'
import {
  applyRowEffectToClip,
  composeEdits,
  type ItemPlacement,
  moveItemStart,
  moveItemToRow,
  placeItem,
  type ProjectEdit,
  removeItem,
  removeItems,
  removeMediaClips,
  setClipMedia,
  setItemSpeed,
  setItemText,
  setTransition,
  shiftItems,
  splitItem,
  trimItem,
  withNewIds,
} from '../../edits/index.ts'
import { isOnFrameGrid, walkItems } from '../../evaluation/index.ts'
import { allLayers, type Composition, type TimelineItem } from '../../items/index.ts'
import {
  audio,
  captions,
  crossFade,
  group,
  image,
  project,
  rowEffect,
  seconds,
  text,
  video,
} from '../../test-projects.ts'
import { frameDurationTicks } from '../../time.ts'

const FPS = 30
const FRAME = frameDurationTicks(FPS)
/**
 * A function because `trimItem` takes one as its last argument; where a plain number is needed it
 * is called.
 */
const HALF_MINUTE = () => seconds(30)

type Random = (limit: number) => number

/** An item of any kind; all but videos may last a part of a frame, as imported ones do. */
function randomItem(random: Random, id: string, start: number): TimelineItem {
  // One to 90 frames, so from a thirtieth of a second up to three seconds.
  const length = (1 + random(90)) / FPS
  // Adds 0, 1/97 or 2/97 of a second, which is no part of a frame, about 0.31 of one or about
  // 0.62.
  const oddLength = length + random(3) / 97
  const content = { contentInTicks: random(60) * FRAME }
  const sound = { assetId: 'film' }
  // The numbers 4 and 5 both fall to the default, which makes videos at normal speed twice as
  // likely as each other case.
  switch (random(6)) {
    case 0:
      return image(id, start, oddLength)
    case 1:
      return text(id, start, oddLength)
    case 2:
      return video(id, start, length, { ...content, speed: [0.5, 2, 3][random(3)]!, audio: sound })
    case 3:
      // The two parts can differ in length, as just the text may end between two frames.
      return group(id, start, [text(`${id}-t`, 0, oddLength), video(`${id}-v`, 0, length)])
    default:
      return video(id, start, length, { ...content, captioned: random(2) ? {} : undefined })
  }
}

export function randomDocument(random: Random): EditorDocument {
  let next = 0
  let value = project(
    { main: [], row: [], other: [], sounds: [audio('s', 0, 3.3)], looks: [rowEffect('e', 1, 2)] },
    { captions: captions({ film: [], other: [] }) },
  )
  // Places 4 to 11 items, which start on whole frames within the first ten seconds.
  for (let count = 4 + random(8); count > 0; count--) {
    const layerId = ['main', 'row', 'other'][random(3)]!
    const item = randomItem(random, `i${next++}`, random(300) / FPS)
    // Rows that were emptied on the way are gone.
    if (!value.timeline.layers.some((layer) => layer.id === layerId)) {
      value = {
        ...value,
        timeline: {
          ...value.timeline,
          layers: [...value.timeline.layers, { id: layerId, clips: [] }],
        },
      }
    }
    value = placeItem(value, { kind: 'layer', layerId }, item).project
  }
  const url = (id: string) => ({ type: 'url' as const, url: `/${id}` })
  return {
    format: 'kavrix-editor',
    version: 1,
    project: value,
    media: [
      { id: 'film', kind: 'video', source: url('film') },
      { id: 'other', kind: 'video', source: url('other') },
      { id: 'song', kind: 'audio', source: url('song') },
      { id: 'picture', kind: 'image', source: url('picture') },
    ],
  }
}

/**
 * Some numbers are drawn here and others when the returned edit runs, for example the side of a
 * trim. Running the same edit twice can therefore give two different results and moves the
 * sequence on.
 */
export function randomEdit(random: Random, from: Composition, newId: string): ProjectEdit {
  const layers = allLayers(from)
  const layer = layers[random(layers.length)]!
  // An empty row gives no item, so the first clip of the first row steps in. If that is missing
  // too, the id becomes `none`, which names no item.
  const item =
    layer.clips[random(Math.max(1, layer.clips.length))] ?? from.timeline.layers[0]!.clips[0]
  const id = item?.id ?? 'none'
  // Rounds the start to a frame and goes up to 59 frames further: a start at frame 31.4 with a
  // draw of 10 gives frame 41. The result may lie beyond the end of the item.
  const inside = Math.round((item?.startTicks ?? 0) / FRAME) * FRAME + random(60) * FRAME
  const anywhere = random(400) * FRAME
  // Two times out of three an existing row is the target, otherwise a new one next to the chosen
  // row.
  const placement: ItemPlacement = random(3)
    ? { kind: 'layer', layerId: layers[random(layers.length)]!.id }
    : { kind: 'newLayer', next: layer.id, side: random(2) ? 'above' : 'below' }
  // Turns a function from project to project into an edit that reports nothing as dropped.
  const wrap =
    (edit: (value: Composition) => Composition): ProjectEdit =>
    (value) => ({ project: edit(value), dropped: [] })

  switch (random(12)) {
    case 0:
      return (value) =>
        placeItem(value, placement, randomItem(random, newId, anywhere / seconds(1)))
    case 1:
      return (value) => removeItems(value, [id])
    case 2:
      return (value) => splitItem(value, id, inside, newId)
    case 3:
    case 4:
      return (value) => trimItem(value, id, random(2) ? 'start' : 'end', inside, HALF_MINUTE)
    case 5:
      return (value) => setItemSpeed(value, id, [0.5, 1, 1.5, 4][random(4)]!)
    case 6:
      return (value) => moveItemToRow(value, id, placement, anywhere)
    case 7: {
      // The main row has no gaps, so its items cannot move like this.
      if (layer.id === 'main') return () => refuse()
      const later = random(30) * FRAME
      const moves = layer.clips.map(
        (clip) => (value: Composition) =>
          moveItemStart(value, clip.id, Math.round(clip.startTicks / FRAME) * FRAME + later),
      )
      // The last clip moves first, into free space. With clips at frames 0 to 10 and 10 to 20 and
      // a move by 5, starting with the first would push it onto the second.
      return composeEdits(moves.toReversed())
    }
    case 8:
    case 9:
      return wrap((value) => setTransition(value, id, crossFade(random(20) / 10, random(20) / 10)))
    case 10:
      // `e` is the row effect that `randomDocument` puts into each document.
      return (value) => applyRowEffectToClip(value, 'e', id, inside)
    default:
      // The text is five UTF-16 units long because the emoji takes two, so the slice gives either
      // nothing or the whole text and does not cut the emoji in half.
      return item?.kind === 'text'
        ? wrap((value) => setItemText(value, id, 'Hi 🔖'.slice(0, random(2) * 5)))
        : (value) =>
            setClipMedia(value, id, {
              kind: 'video',
              assetId: 'other',
              durationTicks: HALF_MINUTE(),
              hasAudio: random(2) === 0,
              width: 16,
              height: 9,
            })
  }
}

/**
 * Throws a plain `Error`, which the tests take for a refusal; an error with another name would
 * fail them.
 */
function refuse(): never {
  throw new Error('No such edit')
}

/** Edits of several items at once and of items inside of groups. */
export function randomWideEdit(random: Random, from: Composition, newId: string): ProjectEdit {
  const layers = allLayers(from)
  const spans = layers.flatMap(({ clips }) => [...walkItems(clips)])
  const chosen = spans[random(spans.length)]
  // A project without items leaves nothing to choose.
  if (!chosen) return () => refuse()
  const { item, startTicks } = chosen
  const inside = Math.round(startTicks / FRAME) * FRAME + random(60) * FRAME
  // Takes about a third of the top-level clips over all rows, possibly none.
  const several = layers.flatMap(({ clips }) =>
    clips.filter(() => random(3) === 0).map(({ id }) => id),
  )
  switch (random(8)) {
    case 0:
      return (value) => shiftItems(value, several, random(60) * FRAME)
    case 1:
      return (value) => removeItems(value, several.slice(0, 2))
    case 2:
      return (value) => removeMediaClips(value, 'other')
    case 3: {
      // The copy needs ids of its own, since the item it was made from stays in the document.
      const copy = { ...withNewIds(item, newId), startTicks: inside }
      const { id: layerId } = layers[random(layers.length)]!
      return (value) => placeItem(value, { kind: 'layer', layerId }, copy)
    }
    case 4:
      return (value) => removeItem(value, item.id)
    case 5:
      return (value) => trimItem(value, item.id, random(2) ? 'start' : 'end', inside, HALF_MINUTE)
    case 6:
      return (value) => splitItem(value, item.id, inside, newId)
    default:
      // Each cut needs a different id for its new part. They all begin with `newId`, by which the
      // test recognises parts that were cut off.
      return composeEdits(
        several.map((id, index) => (value) => splitItem(value, id, inside, `${newId}-${index}`)),
      )
  }
}

/** Every video that can show whole frames does, wherever edits have pushed it. */
export function expectWholeFrames({ timeline }: Composition, place: string): void {
  // Looks at the clips directly in the ordinary rows; videos inside groups and rows above the
  // captions are not checked.
  for (const { clips } of timeline.layers) {
    for (const clip of clips) {
      if (clip.kind !== 'video') continue
      expect(isOnFrameGrid(clip, clip.startTicks, FPS), `${place}: ${clip.id}`).toBe(true)
    }
  }
}
