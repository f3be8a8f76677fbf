import type { EditorDocument, VideoClip } from '@kavrix/editor-document'
import type { Project, ProjectsPage } from '@kavrix/service-records'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'
import { readerOf } from './service-reader.ts'

const PATIENT = { timeout: 120_000 }

/** Of the preview, from 0 to 255. */
function brightnessOf(page: Page): Promise<number> {
  return page.evaluate(`(() => {
    const context = new OffscreenCanvas(32, 32).getContext('2d')
    context.drawImage(document.querySelector('main canvas[role=img]'), 0, 0, 32, 32)
    const channels = context.getImageData(0, 0, 32, 32).data.filter((_, at) => at % 4 < 3)
    return channels.reduce((sum, channel) => sum + channel, 0) / channels.length
  })()`)
}

test(
  'a slider shows at once and undoes in one step; presets last',
  { timeout: 420_000 },
  async () => {
    await using kavrix = await openKavrix()
    await kavrix.signIn('alex@kavrix.test')
    const { page } = kavrix
    page.setDefaultTimeout(PATIENT.timeout)
    const button = (name: string) => page.getByRole('button', { name, exact: true })
    const openPanel = (name: string) => page.getByRole('tab', { name, exact: true }).click()
    const saved = () => page.getByRole('button', { name: 'Saved', disabled: false }).waitFor()
    const clips = page.locator('[data-clip-id]')
    const read = await readerOf(page)
    const { projects } = await read<ProjectsPage>('projects?limit=50')
    const { projectId } = projects.find(({ title }) => title === 'The one-euro breakfast')!
    async function stored() {
      const { document } = await read<Project>(`projects/${projectId}`)
      const { timeline, captions } = (await read<EditorDocument>(document.url)).project
      const shots = timeline.layers[0]!.clips as VideoClip[]
      return {
        captionStyle: captions?.style,
        transitions: shots.flatMap(({ transitionOut }) => transitionOut?.shader?.type ?? []),
        isAdjusted: shots.some(({ colorAdjustments }) => colorAdjustments),
      }
    }
    const original = await stored()
    await page.goto(new URL(`/editor/${projectId}`, page.url()).href)
    await saved()
    await expect.poll(() => brightnessOf(page), PATIENT).toBeGreaterThan(60)

    await page.locator('[data-clip-id="shot-1"]').click()
    await button('Filters').click()
    await button('Adjust colour').click()
    const before = await brightnessOf(page)
    const thumb = page.locator('[data-slider-thumb]', { has: page.getByLabel('Exposure') })
    const { x, y, height } = (await thumb.boundingBox())!
    await thumb.hover()
    await page.mouse.down()
    await page.mouse.move(x - 120, y + height / 2, { steps: 4 })
    await expect.poll(() => brightnessOf(page), PATIENT).toBeLessThan(before - 15)
    expect(await button('Remove').count()).toBe(0)
    await page.mouse.up()
    await button('Remove').waitFor()
    await page.keyboard.press('Control+z')
    await button('Remove').waitFor({ state: 'detached' })
    await expect.poll(() => brightnessOf(page), PATIENT).toBeCloseTo(before, -0.5)

    await openPanel('Text')
    const clipCount = await clips.count()
    await button('Title').click()
    await expect.poll(() => clips.count(), PATIENT).toBe(clipCount + 1)

    await openPanel('Captions')
    await page.getByRole('tabpanel').locator('button[aria-pressed=false]').first().click()
    await openPanel('Transitions')
    await button('Cross dissolve').click()
    await page.getByRole('group', { name: 'Cross dissolve' }).waitFor()
    await page.keyboard.press('Control+s')
    await expect.poll(async () => (await stored()).transitions, PATIENT).toEqual(['cross_dissolve'])
    await saved()

    await page.reload()
    await saved()
    await expect.poll(() => clips.count(), PATIENT).toBe(clipCount + 1)
    const { captionStyle, isAdjusted } = await stored()
    expect(captionStyle).not.toEqual(original.captionStyle)
    expect(isAdjusted).toBe(false)
  },
)
