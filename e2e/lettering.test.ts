/*
 * Checks that a title and captions look the same in the editor's preview and in an exported file.
 * A sample project is cut down to twelve frames of text on black, its captions are measured and
 * restyled in the preview, and the frame on show is then compared with the same frame of the file.
 * The helpers reduce pictures to numbers: the edges of the text, or the share of pixels that
 * differ. The playhead stays where the steps have left it, because the comparison relies on that
 * frame number. The edits have to be saved before the page is left for the export.
 */
import { execFile } from 'node:child_process'
import { writeFile } from 'node:fs/promises'
import { delimiter, join } from 'node:path'
import { promisify } from 'node:util'

import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { type EditorDocument, TICKS_PER_SECOND, type VideoClip } from '@kavrix/editor-document'
import type { Project, ProjectsPage } from '@kavrix/service-records'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test, vi } from 'vitest'

import { openKavrix } from './open-kavrix.ts'
import { readerOf, reviseProject } from './service-reader.ts'

const PATIENT = { timeout: 120_000 }
const PREVIEW = 'main canvas[role=img]'
const FRAME_TICKS = TICKS_PER_SECOND / 30
const WORDS = ['Read', 'every', 'word', 'here']
const FRAMES_PER_WORD = 3

/** Notes whether a family was there whenever it was painted in. Lists of families are the screen's. */
const WATCH_FONTS = `{
  window.paintedFonts = new Set()
  const { fillText } = CanvasRenderingContext2D.prototype
  CanvasRenderingContext2D.prototype.fillText = function (...values) {
    const family = this.font.split('px ')[1].replaceAll('"', '')
    const isThere = [...document.fonts].some((face) => face.family.replaceAll('"', '') === family && face.status === 'loaded')
    if (!family.includes(',')) paintedFonts.add(isThere ? family : 'in place of ' + family)
    fillText.apply(this, values)
  }
}`

type Picture = { width: number; height: number; data: Buffer }

/** Four quick words under the sample's title, on black, so that all that is bright is text. */
function shortened({ project }: EditorDocument): Pick<EditorDocument, 'project'> {
  // Four words of 3 frames make 12 frames, or 0.4 s.
  const durationTicks = WORDS.length * FRAMES_PER_WORD * FRAME_TICKS
  const { video, contentInTicks } = project.timeline.layers[0]!.clips[0] as VideoClip
  // Words are timed within the source video, so counting starts at the point where the clip enters
  // it. Word 1 runs from 3 to 6 frames after that point.
  const at = (word: number) => contentInTicks + word * FRAMES_PER_WORD * FRAME_TICKS
  const words = WORDS.map((text, n) => ({ text, startTicks: at(n), endTicks: at(n + 1) }))
  const layers = project.timeline.layers.map((layer) => {
    // Each layer keeps its first clip alone, at the common length, so every layer must have one.
    const clip = { ...layer.clips[0]!, durationTicks }
    // The video is made invisible and not removed, because the transcript belongs to its asset.
    return { ...layer, clips: [clip.kind === 'video' ? { ...clip, opacity: 0 } : clip] }
  })
  const captions = { ...project.captions!, transcripts: { [video.assetId]: words } }
  return { project: { ...project, captions, timeline: { ...project.timeline, layers } } }
}

async function previewOf(page: Page): Promise<Picture> {
  // The canvas is copied first, so that its pixels can be read whatever kind of context it has.
  // They travel as base64, and the block's last expression is what `evaluate` returns.
  const { pixels, ...size } = await page.evaluate<Omit<Picture, 'data'> & { pixels: string }>(`{
    const canvas = document.querySelector('${PREVIEW}')
    const { width, height } = canvas
    const context = new OffscreenCanvas(width, height).getContext('2d')
    context.drawImage(canvas, 0, 0)
    ;({ width, height, pixels: new Uint8Array(context.getImageData(0, 0, width, height).data).toBase64() })
  }`)
  return { ...size, data: Buffer.from(pixels, 'base64') }
}

async function frameOf(file: string, frame: number, { width, height }: Picture): Promise<Buffer> {
  // ffmpeg counts frames from 0, and the comma is escaped because a bare one would end the filter.
  // Scaling to the size of the preview lets the two buffers be compared byte by byte.
  const filter = `select=eq(n\\,${frame}),format=rgba,scale=${width}:${height}:flags=area`
  const output = ['-vf', filter, '-frames:v', '1', '-f', 'rawvideo', '-']
  // A raw frame easily exceeds the default limit on output: 1280 by 720 already takes 3,686,400
  // bytes.
  const options = { encoding: 'buffer', maxBuffer: Infinity } as const
  return (await promisify(execFile)('ffmpeg', ['-i', file, ...output], options)).stdout
}

/**
 * Looks at red alone, so that white and yellow letters both count. Yellow is told from white by
 * its lack of blue.
 */
const isBright = (red: number, _green: number, _blue: number) => red > 160
const isYellow = (red: number, green: number, blue: number) => red > 200 && green > 160 && blue < 80

/** In the lower half, in fractions of the picture. */
function captionInkOf({ width, height, data }: Picture, isInk = isBright) {
  const [xs, ys] = [new Set<number>(), new Set<number>()]
  // Starts with the first pixel of the middle row, which leaves out a title in the upper half.
  for (let pixel = width * (height >> 1); pixel < width * height; pixel++) {
    if (!isInk(data[4 * pixel]!, data[4 * pixel + 1]!, data[4 * pixel + 2]!)) continue
    xs.add((pixel % width) / width)
    ys.add(Math.floor(pixel / width) / height)
  }
  // Without this, the edges of an empty picture would come out as infinite numbers.
  if (xs.size === 0) throw new Error('No caption is drawn')
  return {
    left: Math.min(...xs),
    right: Math.max(...xs),
    top: Math.min(...ys),
    bottom: Math.max(...ys),
  }
}

/** Whether the box on the canvas holds the drawn letters, with little to spare. */
async function boxFitsCaption(page: Page, text: RegExp): Promise<boolean> {
  const canvas = (await page.locator(PREVIEW).boundingBox())!
  const box = (await page.getByRole('main').getByRole('group', { name: text }).boundingBox())!
  const ink = captionInkOf(await previewOf(page))
  // The box is measured in pixels of the page and the ink in fractions of the canvas, so the ink
  // is converted first. A positive gap means that the box reaches beyond the letters on that side.
  const gaps = [
    canvas.x + ink.left * canvas.width - box.x,
    box.x + box.width - canvas.x - ink.right * canvas.width,
    canvas.y + ink.top * canvas.height - box.y,
    box.y + box.height - canvas.y - ink.bottom * canvas.height,
  ]
  // Letters may stick out by less than a pixel, and the box may be too wide by less than 4% of the
  // canvas, which is 32 pixels at a width of 800.
  return gaps.every((gap) => gap > -1 && gap < 0.04 * canvas.width)
}

/** The pixels that clearly differ, as a share of those that show text. */
function mismatchOf({ data }: Picture, other: Buffer): number {
  let [differing, bright] = [0, 0]
  for (let at = 0; at < data.length; at += 4) {
    if (data[at]! > 160) bright++
    if ([0, 1, 2].some((n) => Math.abs(data[at + n]! - other[at + n]!) > 128)) differing++
  }
  // Dividing by the bright pixels keeps the large black area from hiding a difference: 50
  // differing pixels against 5000 bright ones give 0.01. The preview must therefore show some
  // text.
  return differing / bright
}

test('title and captions are the same in preview and file', { timeout: 420_000 }, async () => {
  const folder = await temporaryFolder()
  const file = join(folder, 'lettering.mp4')
  // This script answers the save dialog by printing the path. It is put first on the `PATH` before
  // the application starts.
  await writeFile(join(folder, 'zenity'), `#!/bin/sh\necho '${file}'\n`, { mode: 0o755 })
  vi.stubEnv('PATH', folder + delimiter + process.env.PATH)
  onTestFinished(() => void vi.unstubAllEnvs())
  await using kavrix = await openKavrix()
  await kavrix.signIn('alex@kavrix.test')
  const { page } = kavrix
  page.setDefaultTimeout(PATIENT.timeout)
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const read = await readerOf(page)
  const { projects } = await read<ProjectsPage>('projects?limit=50')
  const { projectId } = projects.find(({ title }) => title === 'The one-euro breakfast')!
  await reviseProject(page, read, await read<Project>(`projects/${projectId}`), shortened)
  // Has to be in place before the editor loads, or its first painting would go unnoticed.
  await page.addInitScript(WATCH_FONTS)
  await page.goto(new URL(`/editor/${projectId}`, page.url()).href)

  await expect.poll(() => boxFitsCaption(page, /^Read every word$/), PATIENT).toBe(true)
  const highlight = async () => captionInkOf(await previewOf(page), isYellow)
  const first = await highlight()
  // The first word is highlighted at the start, so its left edge is that of the whole caption.
  expect(first.left).toBeCloseTo(captionInkOf(await previewOf(page)).left, 1)
  // Frame 5 is the last one of the second word, which covers frames 3 to 5.
  const shownFrame = FRAMES_PER_WORD + 2
  for (let frame = 1; frame <= shownFrame; frame++) {
    await page.keyboard.press('ArrowRight')
    // The readout shows hundredths of a second, rounded down: frame 1 gives 03 and frame 5 gives
    // 16. Waiting for each value keeps the steps from outrunning the editor.
    const hundredths = String(Math.floor((frame * 10) / 3)).padStart(2, '0')
    await page.getByText(`00:00:${hundredths}`, { exact: true }).first().waitFor()
  }
  await expect.poll(async () => (await highlight()).left - first.right, PATIENT).toBeGreaterThan(0)
  expect((await highlight()).right).toBeLessThan(0.75)

  await page.getByRole('tab', { name: 'Captions', exact: true }).click()
  await button('Pop').click()
  await button('Advanced Settings').click()
  for (const name of ['Max lines', 'Max words per line']) {
    await page.getByRole('textbox', { name }).fill('2')
    await page.keyboard.press('Enter')
  }
  const chooseEntry = async (name: string) => {
    await page.getByRole('combobox', { name: 'Word animation' }).click()
    await page.getByRole('option', { name, exact: true }).click()
  }
  await chooseEntry('None')
  await expect.poll(() => boxFitsCaption(page, /^read every\s+word here$/i), PATIENT).toBe(true)
  // Measured without an animation, as the mark to compare the animated caption with.
  const bothLines = captionInkOf(await previewOf(page))
  // The words of the second line begin at frames 6 and 9. At frame 5 the animated caption is
  // therefore expected to end higher than both lines together.
  await chooseEntry('Slide up')
  await expect
    .poll(async () => captionInkOf(await previewOf(page)).bottom, PATIENT)
    .toBeLessThan(bothLines.bottom - 0.01)

  const fonts = await page.evaluate<string[]>('[...paintedFonts]')
  expect(fonts).toContain('Archivo Black')
  // Title and captions use different families, so one alone would mean that something was not
  // painted.
  expect(fonts.length).toBeGreaterThan(1)
  expect(fonts.filter((font) => font.startsWith('in place of'))).toEqual([])

  await page.keyboard.press('Control+s')
  await page.getByRole('button', { name: 'Saved', disabled: false }).waitFor()
  // Has to be read before the page leaves the editor's preview for the export.
  const preview = await previewOf(page)
  await page.goto(new URL(`/projects/${projectId}/editor`, page.url()).href)
  await button('Export').click()
  const saved = page.getByText('Video exported').waitFor({ state: 'attached' })
  await page.getByRole('menuitem', { name: 'Export to file…' }).click()
  await saved
  const [same, later] = await Promise.all([
    frameOf(file, shownFrame, preview),
    frameOf(file, shownFrame + 2 * FRAMES_PER_WORD, preview),
  ])
  expect(mismatchOf(preview, same)).toBeLessThan(0.02)
  expect(mismatchOf(preview, later)).toBeGreaterThan(0.1)

  expect(kavrix.complaints).toEqual([])
})
