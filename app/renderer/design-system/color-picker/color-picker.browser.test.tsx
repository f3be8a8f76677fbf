import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../gallery/mount.tsx'
import { ColorPicker } from './color-picker.tsx'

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
  const capture = vi.spyOn(Element.prototype, 'setPointerCapture').mockImplementation(() => {})
  const chosen = page.getByRole('status')
  drag('pointerdown', right, top)
  await expect.element(chosen).not.toHaveTextContent('#6A3DE8')
  const pureColor = chosen.element().textContent!
  drag('pointermove', left, bottom + 50)
  await expect.element(chosen).toHaveTextContent('#000000')
  drag('pointermove', right, top)
  await expect.element(chosen).toHaveTextContent(pureColor)
  drag('pointerup', right, top)
  capture.mockRestore()
  await expect.element(hue).toHaveAttribute('aria-valuenow', before!)
  expect(complete).toHaveBeenCalledOnce()
})

test('a half-typed hex text stays a draft until the field is left', async () => {
  mount(<Background />)
  const hex = page.getByLabelText('HEX')
  await hex.fill('ff')
  await expect.element(hex).toHaveValue('FF')
  await expect.element(page.getByRole('status')).toHaveTextContent('#6A3DE8')
  await userEvent.tab()
  await expect.element(hex).toHaveValue('#6A3DE8')
  await hex.fill('ff8800')
  await expect.element(page.getByRole('status')).toHaveTextContent('#FF8800')
})
