/*
 * Runs the colour picker in a browser inside a small stateful parent, and compares a painted
 * canvas with known colours. The parent hands each change back as the new value and prints it in
 * an output element, whose role is status, so the tests read the chosen colour there. Drags are
 * made of pointer events dispatched on the sliders.
 */
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { ColorPicker } from './color-picker.tsx'
import { toHexColor } from './colors.ts'
import { fillPresetGradient } from './presets.ts'

/**
 * One mock serves all tests here. The first test counts its calls, so a test placed before it that
 * completes a colour would upset the count unless mocks are cleared in between.
 */
const complete = vi.fn()

function Background() {
  const [color, setColor] = useState('#6A3DE8')
  return (
    <>
      <ColorPicker value={color} onChange={setColor} onChangeComplete={complete} />
      <output>{color}</output>
    </>
  )
}

test('a drag through black keeps the hue and completes once', async () => {
  mount(<Background />)
  const hue = page.getByRole('slider', { name: 'Hue' })
  const area = page.getByRole('slider', { name: 'Colour' })
  const before = hue.element().getAttribute('aria-valuenow')
  const { left, right, top, bottom } = area.element().getBoundingClientRect()
  const drag = (type: string, clientX: number, clientY: number) =>
    area
      .element()
      .dispatchEvent(
        new PointerEvent(type, { clientX, clientY, pointerId: 1, bubbles: true, isPrimary: true }),
      )
  // A dispatched event creates no active pointer, and setPointerCapture throws for an id it does
  // not know, so it is stubbed during the drag.
  const capture = vi.spyOn(Element.prototype, 'setPointerCapture').mockImplementation(() => {})
  const chosen = page.getByRole('status')
  drag('pointerdown', right, top)
  // Moves are ignored until the picker has been drawn in its dragging state, so the test waits for
  // the first change.
  await expect.element(chosen).not.toHaveTextContent('#6A3DE8')
  const pureColor = chosen.element().textContent!
  // The point 50 px below the area is clamped to its bottom edge, where value is 0. Black carries
  // no hue, so getting the pure colour back afterwards proves that the picker remembered it.
  drag('pointermove', left, bottom + 50)
  await expect.element(chosen).toHaveTextContent('#000000')
  drag('pointermove', right, top)
  await expect.element(chosen).toHaveTextContent(pureColor)
  drag('pointerup', right, top)
  capture.mockRestore()
  await expect.element(hue).toHaveAttribute('aria-valuenow', before!)
  expect(complete).toHaveBeenCalledOnce()
})

test('a drag that ends with its last move completes with the colour it ended on', async () => {
  mount(<Background />)
  const area = page.getByRole('slider', { name: 'Colour' }).element()
  const { left, right, top } = area.getBoundingClientRect()
  const drag = (type: string, clientX: number) =>
    area.dispatchEvent(new PointerEvent(type, { clientX, clientY: top, bubbles: true }))
  const capture = vi.spyOn(Element.prototype, 'setPointerCapture').mockImplementation(() => {})
  drag('pointerdown', right)
  await expect.element(page.getByRole('status')).not.toHaveTextContent('#6A3DE8')
  // Nothing is awaited between move and release, so the end has to report a colour that may not be
  // drawn yet. The top left corner has saturation 0 and value 1, which is white.
  drag('pointermove', left)
  drag('pointerup', left)
  capture.mockRestore()
  expect(complete).toHaveBeenLastCalledWith('#FFFFFF')
})

test('a half-typed hex text stays a draft until the field is left', async () => {
  mount(<Background />)
  const hex = page.getByLabelText('HEX')
  // Two digits make no colour, so they appear in the field in capitals but do not reach the
  // parent.
  await hex.fill('ff')
  await expect.element(hex).toHaveValue('FF')
  await expect.element(page.getByRole('status')).toHaveTextContent('#6A3DE8')
  await userEvent.tab()
  await expect.element(hex).toHaveValue('#6A3DE8')
  await hex.fill('ff8800')
  await expect.element(page.getByRole('status')).toHaveTextContent('#FF8800')
})

test('a preset on a canvas runs the way it does in a style sheet', () => {
  const context = new OffscreenCanvas(200, 100).getContext('2d')!
  const colorAt = (x: number, y: number) => {
    const [r, g, b] = context.getImageData(x, y, 1, 1).data
    return toHexColor({ r: r!, g: g!, b: b! })
  }
  const stops = [
    { color: '#ff0000', offset: 0 },
    { color: '#ff0000', offset: 0.5 },
    { color: '#0000ff', offset: 0.5 },
    { color: '#0000ff', offset: 1 },
  ]
  // Angle 0 runs upwards, so the first colour is at the bottom. Two stops at 0.5 make a hard edge,
  // which lets the samples be compared exactly.
  fillPresetGradient(context, { angle: 0, stops }, 200, 100)
  expect([colorAt(100, 90), colorAt(100, 10)]).toEqual(['#FF0000', '#0000FF'])
  fillPresetGradient(context, { angle: 135, stops }, 200, 100)
  expect([colorAt(2, 2), colorAt(197, 97)]).toEqual(['#FF0000', '#0000FF'])
  // At 135 degrees the edge lies where x + y = 150: 110 + 85 is past it and blue, 90 + 15 is
  // before it and red.
  expect([colorAt(110, 85), colorAt(90, 15)]).toEqual(['#0000FF', '#FF0000'])
})
