import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { frameNumberOf, judgeVideo, videoFixture } from '@kavrix/desktop-media/testing'
import type { Composition, Transition } from '@kavrix/editor-document'
import { project, rowEffect, seconds, video } from '@kavrix/editor-document/testing'
import type { Project, ProjectsPage } from '@kavrix/service-records'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'
import { acceptSaveDialogs } from './save-dialog.ts'
import { serveMedium } from './served-media.ts'
import { readerOf, reviseProject } from './service-reader.ts'

const PATIENT = { timeout: 120_000 }
const DISPLAY = { width: 320, height: 180 }
const CLIP = { width: 160, height: 90 }
const CLIP_TOP = 45
/** Where a clip's left edge stands: a quarter into the push, the pictures have moved 50 pixels. */
const MOMENTS = [
  { frame: 2, left: 80, number: 2 },
  { frame: 10, left: 30, number: 10 },
  { frame: 14, left: 130, number: 62 },
  { frame: 17, left: 80, number: 65 },
]

const band = (sc: string, top: number) => {
  const ks = { p: { a: 0, k: [0, top, 0] } }
  return { ty: 1, sc, sw: DISPLAY.width, sh: DISPLAY.height / 2, ip: 0, op: 30, st: 0, ks }
}
const RED_OVER_GREEN = {
  v: '5.12.2',
  w: DISPLAY.width,
  h: DISPLAY.height,
  fr: 30,
  ip: 0,
  op: 30,
  layers: [band('#c80000', 0), band('#00c800', DISPLAY.height / 2)],
}

function compositionOf(): Composition {
  const transform = { x: 160, y: 90, ...CLIP }
  const transitionOut: Transition = {
    shader: { type: 'push_left', motion_blur: 0 },
    beforeTicks: seconds(4 / 30),
    afterTicks: seconds(4 / 30),
  }
  const effect = { shader: { type: 'vignette' as const, amount: 0.6, softness: 0.3 } }
  const rows = {
    main: [
      video('a', 0, 0.4, { transform, transitionOut }),
      video('b', 0.4, 0.4, { transform, contentInTicks: seconds(2) }),
    ],
    effects: [{ ...rowEffect('vignette', 0, 0.8), effect }],
  }
  const { timeline } = project(rows)
  return {
    display: { ...DISPLAY, backgroundColor: '#000000' },
    timeline: { ...timeline, backdrop: { kind: 'lottie', assetId: 'bands' } },
  }
}

const channelAt = (picture: Buffer, x: number, y: number, channel: number): number =>
  picture[(y * DISPLAY.width + x) * 4 + channel]!

function clipNumberOf(picture: Buffer, left: number): number {
  const rows = Array.from({ length: CLIP.height }, (_, row) => {
    const start = ((CLIP_TOP + row) * DISPLAY.width + left) * 4
    return picture.subarray(start, start + CLIP.width * 4)
  })
  return frameNumberOf({ data: Buffer.concat(rows), ...CLIP })
}

const meanDifferenceOf = (a: Buffer, b: Buffer): number =>
  a.reduce((sum, value, at) => sum + Math.abs(value - b[at]!), 0) / a.length

async function previewOf(page: Page): Promise<Buffer> {
  const { width, height } = DISPLAY
  const bytes: string = await page.evaluate(`(() => {
    const context = new OffscreenCanvas(${width}, ${height}).getContext('2d')
    context.drawImage(document.querySelector('main canvas[role=img]'), 0, 0, ${width}, ${height})
    const { data } = context.getImageData(0, 0, ${width}, ${height})
    return btoa(Array.from(data, (byte) => String.fromCharCode(byte)).join(''))
  })()`)
  return Buffer.from(bytes, 'base64')
}

test('a push, a vignette and an animation export as previewed', { timeout: 360_000 }, async () => {
  const folder = await acceptSaveDialogs()
  await writeFile(join(folder, 'bands.json'), JSON.stringify(RED_OVER_GREEN))
  await using kavrix = await openKavrix()
  await kavrix.signIn('alex@kavrix.test')
  const { page } = kavrix
  page.setDefaultTimeout(PATIENT.timeout)
  const read = await readerOf(page)
  const { projectId } = (await read<ProjectsPage>('projects?limit=1')).projects[0]!
  const media = [
    await serveMedium(page, 'film', 'video', await videoFixture({ ...CLIP, seconds: 4 })),
    await serveMedium(page, 'bands', 'lottie', join(folder, 'bands.json')),
  ]
  const stored = await read<Project>(`projects/${projectId}`)
  await reviseProject(page, read, stored, () => ({ project: compositionOf(), media }))
  await read(`projects/${projectId}`, { method: 'PATCH', body: { title: 'Push' } })

  await page.goto(new URL(`/editor/${projectId}`, page.url()).href)
  await page.getByRole('button', { name: 'Export', exact: true }).click()
  const saved = page.getByText('Video exported').waitFor({ state: 'attached' })
  await page.getByRole('menuitem', { name: 'Export to file…' }).click()
  await saved
  const pixels = Buffer.from((await judgeVideo(join(folder, 'Push.mp4'))).pixels, 'base64')
  const frameBytes = DISPLAY.width * DISPLAY.height * 4
  expect(pixels.length / frameBytes).toBe(24)

  await page.evaluate('document.activeElement.blur()')
  let playhead = 0
  for (const { frame, left, number } of MOMENTS) {
    const exported = pixels.subarray(frame * frameBytes, (frame + 1) * frameBytes)
    expect(clipNumberOf(exported, left)).toBe(number)
    expect(channelAt(exported, 160, 10, 0), 'red above').toBeCloseTo(200, -1.2)
    expect(channelAt(exported, 160, 170, 1), 'green below').toBeCloseTo(200, -1.2)
    expect(channelAt(exported, 1, 1, 0), 'a dark corner').toBeCloseTo(80, -1.2)

    for (; playhead < frame; playhead += 1) await page.keyboard.press('ArrowRight')
    await expect.poll(async () => clipNumberOf(await previewOf(page), left), PATIENT).toBe(number)
    await expect
      .poll(async () => meanDifferenceOf(await previewOf(page), exported), PATIENT)
      .toBeLessThan(5)
  }
  expect(kavrix.complaints).toEqual([])
})
