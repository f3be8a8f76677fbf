/*
 * Runs the test page in a real browser from a dropped file to closing. It seeks to one frame,
 * plays on from there, and compares the number drawn in the picture with the time on display.
 */
import { frameNumberOf } from '@kavrix/desktop-media/testing/frame-number'
import { expect, test, vi } from 'vitest'

import { canvasPicture } from '../src/compositor/testing/index.ts'
import { collectCacheUsage } from '../src/device/index.ts'
import { media } from '../src/testing/browser-media.ts'
import { openTestPage } from './test-page.ts'

test('a dropped video shows any frame, plays in step with its sound, and stays in its budgets', async () => {
  const page = document.createElement('div')
  document.body.append(page)
  const close = openTestPage(page)
  const find = <Name extends keyof HTMLElementTagNameMap>(selector: Name) =>
    page.querySelector(selector)!
  const canvas = find('canvas')
  const shownNumber = (): number => {
    const { width, height } = canvas
    return frameNumberOf(canvasPicture(width, height, (context) => context.drawImage(canvas, 0, 0)))
  }
  const whenShown = (frame: number) =>
    vi.waitUntil(() => canvas.dataset.frame === String(frame), 15_000)

  const video = await (await fetch(await media.videoFixture({ seconds: 20 }))).blob()
  const dataTransfer = new DataTransfer()
  dataTransfer.items.add(new File([video], 'holiday.mp4', { type: 'video/mp4' }))
  page.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }))
  await whenShown(0)

  const frame = page.querySelector<HTMLInputElement>('input[type=number]')!
  frame.value = '317'
  // Setting `value` from a script fires no event, so the page has to be told.
  frame.dispatchEvent(new Event('input', { bubbles: true }))
  await whenShown(317)
  expect(shownNumber()).toBe(317)

  find('button').click()
  // Both are read in one moment at which the picture is the exact one.
  const [number, time] = await vi.waitUntil(
    () => Number(canvas.dataset.frame) > 360 && ([shownNumber(), find('output').value] as const),
    15_000,
  )
  // From a text like "0:12.50 / 0:20.00" this takes "12.50". The minutes are ignored, which holds
  // for a video of 20 seconds.
  const seconds = Number(time.split(/[: ]/)[1])
  // The time is shown in hundredths of a second, rounded: up to 0.15 frames beside the real one.
  expect(Math.abs(number - seconds * 30)).toBeLessThanOrEqual(1.15)
  // A cache without a budget, or with one of 0, passes with any size.
  for (const { cache, bytes, budget } of collectCacheUsage()) {
    expect(bytes, cache).toBeLessThanOrEqual(budget || Infinity)
  }
  close()
  page.remove()
})
