/*
 * Exercises the two document-wide scroll hooks on a real layout. The page is a strip that
 * overflows sideways, holding a list that overflows downwards and a plain item. Synthetic wheel
 * events are sent to one or the other, and the result is read from `defaultPrevented`, the scroll
 * position and the `data-scrolling` attribute.
 */
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test } from 'vitest'

import { useHorizontalWheelScroll, useScrollingMarker } from './page-behaviours.ts'

let root: Root

function Page() {
  useHorizontalWheelScroll()
  useScrollingMarker()
  return (
    <div
      data-testid="strip"
      style={{ width: 100, height: 60, overflowX: 'auto', overflowY: 'hidden' }}
    >
      <div style={{ width: 900, height: 40 }}>
        <div data-testid="list" style={{ width: 50, height: 40, overflowY: 'auto' }}>
          <div style={{ height: 400 }} />
        </div>
        <span data-testid="item">item</span>
      </div>
    </div>
  )
}

function element(name: string): Element {
  return document.querySelector(`[data-testid=${name}]`)!
}

/**
 * Must bubble to reach the listener on `document`, and must be cancelable or `preventDefault`
 * would leave `defaultPrevented` false.
 */
function turnWheel(name: string, options: WheelEventInit): boolean {
  const event = new WheelEvent('wheel', { bubbles: true, cancelable: true, ...options })
  element(name).dispatchEvent(event)
  return event.defaultPrevented
}

beforeEach(async () => {
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<Page />)
  await expect.poll(() => element('item')).toBeTruthy()
})

afterEach(() => root.unmount())

test('a plain wheel moves a strip sideways, but never what scrolls by itself', async () => {
  // Polled because the listeners are attached in effects, which may run after the item is already
  // in the page.
  await expect.poll(() => turnWheel('item', { deltaY: 30 })).toBe(true)
  expect(element('strip').scrollLeft).toBeGreaterThan(0)
  // The list lies inside the strip, but it is met first on the way up and keeps the wheel for
  // itself.
  expect(turnWheel('list', { deltaY: 30 })).toBe(false)
  expect(turnWheel('item', { deltaY: 30, shiftKey: true })).toBe(false)
  expect(turnWheel('item', { deltaY: 30, deltaX: 1 })).toBe(false)
})

test('what scrolls is marked for as long as it does', async () => {
  await expect.poll(() => turnWheel('item', { deltaY: 30 })).toBe(true)
  await expect.poll(() => element('strip').getAttribute('data-scrolling')).toBe('true')
  await expect.poll(() => element('strip').getAttribute('data-scrolling')).toBeNull()
  expect(element('list').getAttribute('data-scrolling')).toBeNull()
})
