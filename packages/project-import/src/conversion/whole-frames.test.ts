/*
 * Runs small saved projects through the whole conversion and measures where the items land, mainly
 * that videos start and end on whole frames of a 30 fps grid. The first tests pin exact frame
 * numbers for hand-made rows, on the main track and off it. The last one builds random rows from
 * numbered seeds and looks only for rules that must hold in any row, since no exact positions are
 * known for those.
 */
import {
  allLayers,
  isOnFrameGrid,
  itemDurationTicks,
  type TimelineItem,
  walkItems,
} from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import type { SavedRecord } from '../saved-values.ts'
import { type Pick, pickerOf } from '../testing/seeded-picks.ts'
import {
  clip,
  convert,
  FRAME,
  image,
  mainRow,
  row,
  ticks,
  video,
} from './testing/saved-projects.ts'

const FPS = 30
const FRAME_TICKS = ticks(FRAME)
const ROWS = 600

/** In frames. */
const spanOf = (item: TimelineItem) =>
  [item.startTicks, item.startTicks + itemDurationTicks(item)].map((edge) => edge / FRAME_TICKS)

// At 30 fps 3.27 s is frame 98.1, so the video ends on 98 and the photo grows by a tenth of a
// frame to keep its end at 150. In the second case 2.01 s is frame 60.3, and the photo has to
// start on 60 for the hole to vanish.
test.each([
  ['a photo from within a frame', [0, 3.27], [3.27, 5], [98, 150]],
  ['a photo after a hole of less than a frame', [0, 2], [2.01, 4], [60, 120]],
])('a video ends on a whole frame, and %s takes up the rest', (_, first, second, [cut, end]) => {
  const { items, project } = convert([mainRow([video('a', first), image('b', second)])])
  expect(project.timeline.mainLayerId).toBe('main')
  expect([spanOf(items.a!), spanOf(items.b!)]).toEqual([
    [0, cut],
    [cut, end],
  ])
})

// The start moves from frame 98.1 to 98, which would put the content position just below zero. It
// has to come out as 0.
test('a GIF that starts a part of a frame earlier does not start with its last picture', () => {
  const { items } = convert([mainRow([video('a', [0, 3.27]), clip('gif', 'b', [3.27, 5])])])
  expect(items.b).toMatchObject({ startTicks: 98 * FRAME_TICKS, contentInTicks: 0 })
})

test('a group without members makes room for a video, too', () => {
  const gone = clip('CustomGroupClip', 'gone', [2.51, 4], { groupClips: [] })
  const late = video('b', [4.01, 5], { playbackSpeed: 2 })
  const { items, project } = convert([mainRow([video('a', [0, 2]), gone, late])])
  expect(project.timeline.mainLayerId).toBe('main')
  expect([spanOf(items.gone!), spanOf(items.b!)]).toEqual([
    [60, 105],
    [105, 135],
  ])
})

// Frames 98.1 and 158.1 go to 98 and 158 for both neighbours alike, while the photo's end at 210
// was whole already.
test('what was saved side by side off the main track leaves no frame empty', () => {
  const { items } = convert([
    row('over', [video('a', [0, 3.27]), video('b', [3.27, 5.27]), image('c', [5.27, 7])]),
  ])
  expect(['a', 'b', 'c'].map((id) => spanOf(items[id]!))).toEqual([
    [0, 98],
    [98, 158],
    [158, 210],
  ])
})

/**
 * `unit` counts steps per second, `shortest` is in seconds.
 */
type Habits = { unit: number; shortest: number; hasHoles?: boolean; isGrouped?: boolean }

/** Clips one after the other, cut at whole units of a second. */
function randomRow(pick: Pick, { unit, shortest, hasHoles, isGrouped }: Habits): SavedRecord[] {
  // Picks a multiple of 1 / unit from 0 up to `most`: with 100 units and 0.05 that is 0, 0.01 and
  // so on to 0.05.
  const upTo = (most: number) => pick([...Array(Math.ceil(most * unit) + 1).keys()]) / unit
  const clips: SavedRecord[] = []
  let from = pick([0, 0, 1 / unit])
  for (const id of 'abcdef'.slice(pick([0, 2, 4]))) {
    const to = from + shortest + upTo(pick([0.05, 2]))
    const type = pick(['video', 'video', 'image', 'gif', 'CustomTextClip'])
    const leftTrim = upTo(1)
    // The trim moves the start back and lengthens the duration equally, so the visible part still
    // runs from `from` to `to`.
    const cut = {
      startTime: from - leftTrim,
      duration: to - from + leftTrim,
      leftTrim,
      playbackSpeed: pick([1, 1, 0.7, 2]),
    }
    clips.push(clip(type, id, [from, to], type === 'video' ? cut : { text: 'Hello' }))
    if (isGrouped && pick([true, false])) {
      const groupClips = [id, `${id}-beside`]
      clips.push(image(`${id}-beside`, [from, to]))
      clips.push(clip('CustomGroupClip', `${id}-group`, [from, to], { groupClips }))
    }
    // Without holes the next clip starts at exactly the same number, so no rounding can part them.
    from = to + (hasHoles ? pick([0, upTo(0.05), upTo(1)]) : 0)
  }
  // Overlaps the second half of the row on purpose: a transition clip must not cost the row its
  // main role.
  const cover = video('cover', [from / 2, from], {
    playbackSpeed: 2,
    data: { isTransitionClip: true },
  })
  return hasHoles ? [...clips, cover] : clips
}

/**
 * 0.04 s is 1.2 frames at 30 fps, so no clip is shorter than a frame.
 */
const FRAME_OR_MORE = 0.04

test.each<[string, Habits]>([
  ['hundredths of a second', { unit: 100, shortest: FRAME_OR_MORE }],
  ['thousandths', { unit: 1_000, shortest: FRAME_OR_MORE }],
  ['hundredths, with holes', { unit: 100, shortest: FRAME_OR_MORE, hasHoles: true }],
  [
    'thousandths, with holes and groups',
    { unit: 1_000, shortest: FRAME_OR_MORE, hasHoles: true, isGrouped: true },
  ],
  [
    'parts of a frame, with holes and groups',
    { unit: 1_000, shortest: 0.001, hasHoles: true, isGrouped: true },
  ],
])('videos of any row that is cut at %s can be drawn', (_, habits) => {
  for (let seed = 1; seed <= ROWS; seed++) {
    const { project } = convert([mainRow(randomRow(pickerOf(seed), habits))])
    // With this role the document takes only a row without holes and overlaps.
    if (habits.shortest === FRAME_OR_MORE)
      expect(project.timeline.mainLayerId, `seed ${seed}`).toBe('main')
    // The walk goes into groups as well, and over layers other than the main one. Photos and texts
    // may lie between frames; only videos are held to the grid.
    for (const { item, startTicks } of walkItems(
      allLayers(project).flatMap(({ clips }) => clips),
    )) {
      if (item.kind === 'video' && !isOnFrameGrid(item, startTicks, FPS))
        throw new Error(`${item.id} lies between two frames (seed ${seed})`)
    }
  }
})
