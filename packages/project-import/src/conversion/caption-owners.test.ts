/*
 * Converts a small project with a caption cut exactly where one clip ends and a video begins, and
 * checks that this video draws the caption even though its own start moves.
 */
import { expect, test } from 'vitest'

import { clip, convert, mainRow, row, ticks, video } from './testing/saved-projects.ts'

const HALF_FRAME_CUT = 2.35

test.each(['video', 'image'])(
  'a caption cut at a video that snaps to a later frame stays with it (after a clip of type %s)',
  (before) => {
    const caption = clip('CaptionClip', 'said', [HALF_FRAME_CUT, HALF_FRAME_CUT + 1], {
      subtitles: [{ id: 1, text: 'Hello', start: 0, end: 500 }],
      style: { fontFamily: 'Inter' },
    })
    const { items } = convert([
      mainRow([
        clip(before, 'a', [0, HALF_FRAME_CUT]),
        video('b', [HALF_FRAME_CUT, HALF_FRAME_CUT + 2], { playbackSpeed: 2 }),
      ]),
      row('captions', [caption], { data: { captionLayer: true } }),
    ])
    // Proves the premise first: the video moved by more than 0.01 s.
    expect(items.b!.startTicks).toBeGreaterThan(ticks(HALF_FRAME_CUT + 0.01))
    expect(Object.values(items).find((item) => 'captioned' in item)?.id).toBe('b')
  },
)
