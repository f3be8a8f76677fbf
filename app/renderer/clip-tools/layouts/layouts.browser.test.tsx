/*
 * Checks in a real browser what ends up as pixels, which needs working canvases and video
 * decoding. The first test draws a two-coloured frame through several framings and reads two
 * points back; the second mounts the editor beside two videos and waits for its canvas to be
 * painted.
 */
import { useRef } from 'react'
import { expect, it } from 'vitest'

import { fixtures } from '../../testing/media-fixtures.ts'
import { mount } from '../../testing/mount.tsx'
import { drawLayoutBackground } from './draw-layout.ts'
import type { LayoutFraming } from './geometry/index.ts'
import { HighlightsFramingEditor } from './highlights-framing-editor.tsx'

/** Red on the left, blue on the right. */
function sourceFrame() {
  const context = new OffscreenCanvas(160, 90).getContext('2d')!
  for (const [index, colour] of ['#f00', '#00f'].entries()) {
    context.fillStyle = colour
    context.fillRect(index * 80, 0, 80, 90)
  }
  return { image: context.canvas, width: 160, height: 90 }
}

/**
 * Covers pixels 0 to 48 of the 160, and `RIGHT` 112 to 160. Both stay clear of the colour change
 * at 80, so a cell shows a single colour.
 */
const LEFT = { x: 0, y: 0, width: 0.3, height: 0.5 }
const RIGHT = { ...LEFT, x: 0.7 }

it.each<[string, LayoutFraming | null, string]>([
  ['the middle of the picture', null, 'red red'],
  ['cells', { layoutId: '5', regions: { '5_1': RIGHT, '5_2': LEFT } }, 'blue red'],
  [
    'moved rows',
    { layoutId: '5', regions: { '5_1': RIGHT, '5_2': LEFT }, splits: [0.7] },
    'blue blue',
  ],
  ['a blur around a cell', { layoutId: '9', regions: { '9_1': RIGHT } }, 'mixed blue'],
])('draws %s', (_, framing, expected) => {
  const context = new OffscreenCanvas(90, 160).getContext('2d')!
  drawLayoutBackground(context, sourceFrame(), framing)
  // Column 40 lies left of the canvas's middle at 45, so a centred crop shows red there. With the
  // boundary at 0.7 of 160, which is 112, row 100 still belongs to the upper cell and turns blue.
  const colours = [10, 100].map((y) => {
    const [red, , blue] = context.getImageData(40, y, 1, 1).data
    if (red! > 250) return 'red'
    // A point that matches none of these becomes `false`, which no expected text contains.
    return blue! > 250 ? 'blue' : red! > 20 && blue! > 20 && 'mixed'
  })
  expect(colours.join(' ')).toBe(expected)
})

// The transparent video comes first and has no source, so the canvas stays empty unless the opaque
// one is picked.
it("shows the picture of a player's video behind the boxes", async () => {
  const url = await fixtures.videoFixture({ width: 160, height: 90 })
  function Editor() {
    const host = useRef<HTMLDivElement>(null)
    return (
      <div ref={host} style={{ width: 160, height: 90 }}>
        <HighlightsFramingEditor
          framing={{ layoutId: '2', regions: {} }}
          sourceAspect={16 / 9}
          videoHostRef={host}
          onRegionChange={() => {}}
        />
        <video style={{ opacity: 0 }} />
        <video style={{ opacity: 1 }} src={url} crossOrigin="anonymous" preload="auto" />
      </div>
    )
  }
  const context = mount(<Editor />)
    .container.querySelector('canvas')!
    .getContext('2d')!
  // An unpainted canvas has an alpha of 0. Painting waits for a display frame after the video has
  // data, hence the polling.
  await expect.poll(() => context.getImageData(80, 45, 1, 1).data[3]).toBe(255)
})
