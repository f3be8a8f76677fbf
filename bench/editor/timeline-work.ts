import type { CDPSession, Locator, Page } from 'playwright-core'

const STEPS = 10
const ROWS = '#timeline-tracks-vertical-scroll-container'

const nextFrame = (page: Page) => page.evaluate('new Promise(requestAnimationFrame)')

/** Counts the main thread's own time, which other programs on the machine hardly lengthen. */
export async function startThreadClock(session: CDPSession): Promise<() => Promise<number>> {
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  return async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'ThreadTime')!.value * 1000
  }
}

/** Gestures on an open editor's timeline. Each gives its milliseconds for one step. */
export function createTimelineWork(page: Page, now: () => Promise<number>) {
  const { mouse } = page
  const zoomBy = (deltaY: number) =>
    page.evaluate(`document.querySelector('[data-ruler]').dispatchEvent(
      new WheelEvent('wheel', { deltaY: ${deltaY}, ctrlKey: true, bubbles: true }))`)
  const clip = (id: string) => page.locator(`[data-clip-id="${id}"]`)
  const scrollTo = (left: number) =>
    page.evaluate(`document.querySelector('${ROWS} .scrollbar-hidden').scrollTo(${left}, 0)`)

  async function perStep(act: (step: number) => Promise<unknown>): Promise<number> {
    const start = await now()
    for (let step = 1; step <= STEPS; step++) {
      await act(step)
      await nextFrame(page)
    }
    return ((await now()) - start) / STEPS
  }

  async function drag(handle: Locator, stride: number): Promise<number> {
    const box = (await handle.boundingBox())!
    const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
    await mouse.move(x, y)
    await mouse.down()
    const milliseconds = await perStep((step) => mouse.move(x + step * stride, y))
    await page.evaluate(`dispatchEvent(new PointerEvent('pointercancel'))`)
    await mouse.up()
    return milliseconds
  }

  return {
    dragText: () => drag(clip('text-1'), 4),
    dragMainClip: () => drag(clip('clip-2'), 20),
    trim: () => drag(clip('text-1').locator('[data-trim-edge=end]'), 3),

    async scroll() {
      const milliseconds = await perStep((step) => scrollTo(step * 60))
      await scrollTo(0)
      return milliseconds
    },

    zoom: () => perStep((step) => zoomBy(step > STEPS / 2 ? 20 : -20)),

    /** Until about twelve seconds are in view. */
    async zoomIn() {
      for (const deltaY of [-300, -300]) await zoomBy(deltaY).then(() => nextFrame(page))
    },

    /** With a marquee from the first gap between the texts to the end of their row. */
    async selectTexts() {
      await scrollTo(0)
      const box = (await clip('text-0').boundingBox())!
      const y = box.y + box.height / 2
      await mouse.move(box.x + box.width * 1.5, y)
      await mouse.down()
      await scrollTo(10_000_000)
      await mouse.move(page.viewportSize()!.width - 110, y + 2, { steps: 2 })
      await mouse.up()
      await scrollTo(0)
      await clip('text-1').and(page.locator('[data-selected]')).waitFor()
    },

    /** The time from one frame to the next, on the wall's clock. */
    async play() {
      await page.getByRole('button', { name: 'Play', exact: true }).click()
      await page.getByRole('status', { name: 'Loading the video' }).waitFor({ state: 'detached' })
      const milliseconds = await page.evaluate<number>(`(async () => {
        const start = await new Promise(requestAnimationFrame)
        let frames = 1
        while ((await new Promise(requestAnimationFrame)) < start + 4000) frames++
        return (performance.now() - start) / frames
      })()`)
      await page.getByRole('button', { name: 'Pause', exact: true }).click()
      return milliseconds
    },
  }
}
