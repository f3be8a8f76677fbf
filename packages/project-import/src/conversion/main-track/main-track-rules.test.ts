/*
 * Checks when the saved main row keeps its native role: overlaps and gaps that come only from
 * snapping videos to frames are forgiven, while overlaps that were saved are not.
 */
import { expect, test } from 'vitest'

import { clip, convert, FRAME, image, mainRow, ticks, video } from '../testing/saved-projects.ts'

/**
 * Halfway between frames 10 and 11, so a video edge saved here cannot stay where it is.
 */
const CUT = 10.5 * FRAME

test.each([
  ['a video that snaps past the next clip', [video('a', [0, CUT]), image('b', [CUT, 1])]],
  [
    'a video that snaps into the clip before',
    [image('a', [0, CUT - FRAME / 4]), video('b', [CUT - FRAME / 4, 1], { playbackSpeed: 2 })],
  ],
  [
    'a video that snaps away from the group before',
    [
      clip('CustomGroupClip', 'a', [0, CUT], { groupClips: ['x', 'y'] }),
      image('x', [0, CUT]),
      image('y', [0, CUT]),
      video('b', [CUT, 1], { playbackSpeed: 2 }),
    ],
  ],
  [
    'a group whose video snaps past the next clip',
    [
      clip('CustomGroupClip', 'a', [0, CUT], { groupClips: ['x', 'y'] }),
      image('x', [0, CUT]),
      video('y', [0, CUT]),
      image('b', [CUT, 1]),
    ],
  ],
])('%s leaves the main track its role and its backdrops', (_, clips) => {
  // The backdrop of the last clip is checked along with the role.
  const data = { sceneBackground: { kind: 'color', color: 'red' } }
  const last = image('last', [1, 2], { data })
  const { project, codes, items } = convert([mainRow([...clips, last])])
  expect(codes).toContain('off-frame-grid')
  expect(project.timeline.mainLayerId).toBe('main')
  expect(items.last).toHaveProperty('backdrop')
})

// The second item starts a quarter of a frame before the first ends, and no video is involved, so
// snapping cannot explain the overlap.
test.each([
  ['a clip', image('b', [1 - FRAME / 4, 2])],
  ['an empty group', clip('CustomGroupClip', 'b', [1 - FRAME / 4, 2], { groupClips: [] })],
])('%s that was saved over the one before still costs the main role', (_, later) => {
  const { project, codes } = convert([mainRow([image('a', [0, 1]), later])])
  expect(codes).toEqual(['overlapping-main-track'])
  expect(project.timeline.mainLayerId).toBeUndefined()
})

test('a hole under a transition clip closes, since no clip is missing there', () => {
  const cover = image('cover', [0.5, 2.5], { data: { isTransitionClip: true } })
  const { project, codes, items } = convert([
    mainRow([image('a', [0, 1]), image('b', [2, 3]), cover]),
  ])
  expect(codes).toEqual(['gapped-source-main-track'])
  expect(project.timeline.mainLayerId).toBe('main')
  // Closing the hole from 1 to 2 moves `b` back a second. The cover starts at 0.5, after `a` but
  // before `b`, so it takes the shift of `a`, which is 0.
  expect(['b', 'cover'].map((id) => items[id]!.startTicks)).toEqual([1, 0.5].map(ticks))
})
