import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { ChatComposer, ChatThreadLayout, type RestoredDraft } from './index.ts'

test('the composer keeps a text that is not taken, and gives a refused one back once', async () => {
  const sent: string[] = []
  function Chat() {
    const [refused, setRefused] = useState<RestoredDraft | null>(null)
    return (
      <>
        <ChatComposer
          placeholder=""
          isDisabled={false}
          restoredDraft={refused}
          onSend={(text) => sent.push(text) > 1}
        />
        <button onClick={() => setRefused({ key: 'one', text: 'Too long' })}>Refuse</button>
      </>
    )
  }
  mount(<Chat />)
  const box = page.getByRole('textbox')
  await box.click()
  await userEvent.keyboard('a{Shift>}{Enter}{/Shift}b')
  box
    .element()
    .dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', isComposing: true, bubbles: true }))
  await userEvent.keyboard('{Enter}')
  await expect.element(box).toHaveValue('a\nb')
  await page.getByRole('button', { name: 'Send' }).click()
  await expect.element(box).toHaveValue('')
  expect(sent).toEqual(['a\nb', 'a\nb'])

  await box.fill('meanwhile')
  await page.getByText('Refuse').click()
  await expect.element(box).toHaveValue('Too long\nmeanwhile')
  await box.fill('Short')
  await page.getByText('Refuse').click()
  await expect.element(box).toHaveValue('Short')
})

test('the thread follows growing messages and a growing footer, until the reader scrolls away', async () => {
  const { container } = mount(
    <div className="flex h-96 flex-col">
      <ChatThreadLayout
        layout="page"
        messages={
          <>
            <p style={{ height: 900 }}>Messages</p>
            <button>Again</button>
          </>
        }
        footer={<p>Footer</p>}
      />
    </div>,
  )
  const grow = (text: string, height: number) =>
    (page.getByText(text).element().style.height = `${height}px`)
  const frame = () => new Promise(requestAnimationFrame)
  await expect.element(page.getByText('Messages')).toBeVisible()
  const scroller = container.querySelector('.overflow-y-auto')!
  const distance = () => scroller.scrollHeight - scroller.clientHeight - scroller.scrollTop
  await frame()
  grow('Messages', 1200)
  await expect.poll(distance).toBeLessThan(1)
  await frame()
  grow('Footer', 200)
  await expect.poll(distance).toBeLessThan(1)
  grow('Messages', 1400)
  expect(distance()).toBeGreaterThan(100)
  page
    .getByText('Again')
    .element()
    .dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
  await expect.poll(distance).toBeLessThan(1)

  scroller.scrollTop = 100
  scroller.dispatchEvent(new WheelEvent('wheel'))
  grow('Messages', 1600)
  for (let count = 0; count < 4; count++) await frame()
  expect(scroller.scrollTop).toBe(100)
})
