/*
 * Takes a new account through the whole application, from dropping a video to a scheduled post,
 * and then checks both the stored project and the exported file. The talk is generated so that its
 * blue grows with time, which lets the pixels of an exported frame tell which second they came
 * from. The steps depend on their order: the project is shrunk and the page reloaded before any
 * refinement, and the music is added after the title, whose length the final export takes. Saving
 * and the system browser are replaced through one shared folder, where the test later finds the
 * website's address and the video.
 */
import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { ffmpegFixture, judgeVideo } from '@kavrix/desktop-media/testing'
import { type EditorDocument, ticksToSeconds, type VideoClip } from '@kavrix/editor-document'
import type { Project } from '@kavrix/service-records'
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { type OpenKavrix, openKavrix } from './open-kavrix.ts'
import { acceptSaveDialogs } from './save-dialog.ts'
import { readerOf, reviseProject } from './service-reader.ts'

const PATIENT = { timeout: 150_000 }
const SIZE = { width: 180, height: 320 }
const FRAME_RATE = 30
/**
 * The title outlasts the scenes and so sets the length of the export: 5 seconds at 30 frames are
 * the 150 frames expected at the end.
 */
const TITLE_SECONDS = 5
const GREEN = 128
/**
 * Over 11 seconds blue climbs to 220, which still fits in a byte; a blue of 42 means second 2.1.
 */
const BLUE_PER_SECOND = 20
const TALK_SECONDS = 11

/** What is said in the talk, and when each sentence begins, in milliseconds. */
const SENTENCES = [
  [300, 'Welcome to our little kitchen.'],
  [2_200, 'Why did the price of breakfast change?'],
  [4_550, 'Nobody could read the old menu.'],
  [6_700, 'Now it costs six dollars.'],
  [8_800, 'Thank you for coming today.'],
] as const
/**
 * The leading silence of each voice is removed before the delay, so that a sentence is heard at
 * its listed start and not somewhat later.
 */
const VOICES = SENTENCES.map(
  ([startMs, text], index) =>
    `flite=text='${text}':voice=slt,silenceremove=start_periods=1:start_threshold=-42dB,adelay=${startMs}[s${index}]`,
)
/**
 * Gives [s0][s1][s2][s3][s4]amix=inputs=5 here; the labels must be the ones that VOICES hands out.
 */
const MIXED = `${SENTENCES.map((_, index) => `[s${index}]`).join('')}amix=inputs=${SENTENCES.length}`

/** One colour, whose blue tells the time, so that any crop of any frame says where it is from. */
const TALK = [
  `color=s=160x90:r=${FRAME_RATE}:d=${TALK_SECONDS},format=gbrp,geq=r=0:g=${GREEN}:b=${BLUE_PER_SECOND}*T`,
  `${VOICES.join(';')};${MIXED}:normalize=0,apad=whole_dur=${TALK_SECONDS}`,
].flatMap((source) => ['-f', 'lavfi', '-i', source])
/**
 * The conversion and the tag name the same matrix. If they differed, a decoder would give other
 * greens and blues than talkSecondsOf looks for.
 */
const AS_VIDEO = '-vf scale=out_color_matrix=bt709 -colorspace bt709 -pix_fmt yuv420p'.split(' ')

/**
 * Evaluated as text in the page. The input with the id 'chosen' must hold its files already, as
 * they are copied from there into the drop.
 */
const DROP_CHOSEN = `{
  const dataTransfer = new DataTransfer()
  for (const file of document.getElementById('chosen').files) dataTransfer.items.add(file)
  document.body.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }))
}`

/** Stands in for the person's browser: it notes the websites that it is asked to show. */
const NOTE_WEBSITES = `#!/bin/sh
case $1 in http*) echo "$1" > "$(dirname "$0")/website" ;; *) PATH=\${PATH#*:} exec xdg-open "$@" ;; esac
`

const use = (control: Locator) => control.click()
const press = (page: Page, name: string | RegExp) =>
  use(page.getByRole('button', { name, exact: true }))
const openTab = (page: Page, name: string) => use(page.getByRole('tab', { name, exact: true }))

async function write(page: Page, name: string, text: string): Promise<void> {
  await page.getByRole('textbox', { name }).fill(text)
}

/**
 * Relies on the project having its main layer, and on that layer holding video clips alone; the
 * cast checks nothing.
 */
const scenesOf = ({ project: { timeline } }: EditorDocument) =>
  timeline.layers.find(({ id }) => id === timeline.mainLayerId)!.clips as VideoClip[]

/** Full-size frames would take minutes to draw in software. */
function shrunk(document: EditorDocument): Pick<EditorDocument, 'project'> {
  const { display, timeline } = document.project
  // Every scene fills the small display: x 90 and y 160 are the middle of 180 by 320.
  const transform = { x: SIZE.width / 2, y: SIZE.height / 2, ...SIZE }
  const clips = scenesOf(document).map((scene) => ({ ...scene, transform }))
  // Only the main layer is kept, so the text and audio clips counted at the end were added after
  // this.
  const layers = [{ id: timeline.mainLayerId!, clips }]
  return {
    project: {
      ...document.project,
      display: { ...display, ...SIZE },
      timeline: { ...timeline, layers },
    },
  }
}

/** The second of the talk that a frame shows, judged by the pixels that no lettering covers. */
function talkSecondsOf(pixels: Buffer, frame: number): number {
  // Four bytes to a pixel make 4 × 180 × 320 = 230,400 bytes to a frame, and frames follow one
  // another without a gap.
  const length = 4 * SIZE.width * SIZE.height
  const blues: number[] = []
  for (let at = frame * length; at < (frame + 1) * length; at += 4) {
    // The talk has no red and a green of 128, so pixels outside a margin of 12 belong to lettering
    // or blending and are passed over.
    if (pixels[at]! < 12 && Math.abs(pixels[at + 1]! - GREEN) < 12) blues.push(pixels[at + 2]!)
  }
  // The median keeps a few stray pixels from moving the result. With no pixel of the talk in the
  // frame this gives NaN, which fails the comparison.
  return blues.toSorted((a, b) => a - b)[blues.length >> 1]! / BLUE_PER_SECOND
}

async function askForClip(kavrix: OpenKavrix, video: string): Promise<void> {
  const { page } = kavrix
  await kavrix.signIn('nora@kavrix.test', { isOnboarded: false })
  await press(page, /^Personal projects/)
  await press(page, /^Podcaster/)
  await write(
    page,
    'What you want to do with your video',
    'Find clips of 7 seconds about breakfast prices',
  )
  await kavrix.chooseFiles([video])
  await page.evaluate(DROP_CHOSEN)
  await page.getByRole('button', { name: 'Remove the video' }).waitFor()
  await press(page, 'Send')
  await press(page, 'Another number')
  await write(page, 'How many do you want?', '1')
  await press(page, 'Done')
  await page.getByText('1 clip about breakfast prices, about 7 seconds long').waitFor()
  await page.getByText(/^Ready in/).waitFor()
  await press(page, 'Start')
  await use(page.getByRole('region', { name: 'Your videos' }).getByRole('link'))
  await page.waitForURL(/\?clip=/)
}

async function refineClip(page: Page): Promise<void> {
  await openTab(page, 'Adjust')
  const sentence = page.getByRole('listitem').filter({ hasText: 'the old menu' })
  await use(sentence.getByRole('checkbox', { name: 'Cut' }))
  await openTab(page, 'Framing')
  await press(page, 'Split in two')
  await openTab(page, 'Hook')
  await use(page.getByRole('switch', { name: 'On-screen text' }))
  await write(page, 'What it says', 'Stay')
  await openTab(page, 'Captions')
  await press(page, 'Quiet')
}

/** The track ends with the pictures, and is cut shorter still. */
async function addShortMusic(page: Page): Promise<void> {
  const rows = page.locator('[data-layer-id]')
  // Counted before the track is added, so that the poll below can tell the new row from those
  // already there.
  const earlier = await rows.count()
  await openTab(page, 'Audio')
  await press(page, /^Morning walk/)
  await expect.poll(() => rows.count(), PATIENT).toBe(earlier + 1)
  const pieces = rows.last().locator('[data-clip-id]')
  await pieces.click()
  for (let frame = 0; frame < 5; frame++) await page.keyboard.press('ArrowRight')
  // Five frames at 30 a second are about 0.17 seconds; the cut must wait until the clock shows
  // that the playhead has arrived.
  await page.getByText(/^00:00:1\d$/).waitFor()
  await page.keyboard.press('s')
  // The split leaves two pieces, and the second is deleted, so that only the short beginning of
  // the track remains.
  await pieces.nth(1).click()
  await page.keyboard.press('Delete')
  await expect.poll(() => pieces.count(), PATIENT).toBe(1)
  await page.getByText('00:05:00').waitFor()
}

async function editAndExport(page: Page): Promise<void> {
  await use(page.getByRole('link', { name: 'Editor', exact: true }))
  await page.getByRole('button', { name: 'Saved', disabled: false }).waitFor()
  await openTab(page, 'Text')
  await press(page, 'Title')
  await addShortMusic(page)
  await openTab(page, 'Transitions')
  await press(page, 'Cross dissolve')
  await page.getByRole('group', { name: 'Cross dissolve' }).waitFor()
  await press(page, 'Export')
  // The wait begins before the click that starts the export, so a notice that goes away again soon
  // is still caught.
  const exported = page.getByText('Video exported').waitFor({ state: 'attached' })
  await use(page.getByRole('menuitem', { name: 'Export to file…' }))
  await exported
}

async function connectInstagram(page: Page, folder: string): Promise<void> {
  await press(page, 'Share')
  await press(page, /^Publish to Instagram \(Reel\)/)
  const website = () => readFile(join(folder, 'website'), 'utf8').catch(() => '')
  await expect.poll(website, PATIENT).toContain('instagram')
  const address = await website()
  // Plays the person's part on the website: the user value is taken from the form and posted back
  // to the same address.
  const [, user = ''] = /name="user" value="([^"]+)/.exec(await (await fetch(address)).text())!
  const body = new URLSearchParams({ user, network: 'instagram' })
  await fetch(address, { method: 'POST', body })
  // Tells the page that the person has come back to its window.
  await page.evaluate(`dispatchEvent(new Event('focus'))`)
}

async function scheduleReel(page: Page, caption: string): Promise<void> {
  await write(page, 'Caption', caption)
  await use(page.getByRole('checkbox', { name: 'Program' }))
  await press(page, 'Date and time')
  await press(page, /next month/i)
  // Days that belong to neighbouring months are left out, so this is the first of next month,
  // which lies in the future on any day the test runs.
  await use(page.locator('[role=gridcell]:not([data-outside])').first().getByRole('button'))
  await page.keyboard.press('Escape')
  const scheduled = page.getByText('Post scheduled').first().waitFor({ state: 'attached' })
  await press(page, 'Schedule post')
  await scheduled
}

test('a newcomer turns a video into a scheduled clip', { timeout: 600_000 }, async () => {
  const video = await ffmpegFixture('.mp4', [...TALK, ...AS_VIDEO])
  const folder = await acceptSaveDialogs()
  // The script drops the first entry of PATH before it passes on anything but a website. With its
  // folder first there, it finds the real xdg-open and does not call itself.
  await writeFile(join(folder, 'xdg-open'), NOTE_WEBSITES, { mode: 0o755 })
  await using kavrix = await openKavrix()
  const { page } = kavrix
  page.setDefaultTimeout(PATIENT.timeout)

  await askForClip(kavrix, video)
  const read = await readerOf(page)
  const projectId = new URL(page.url()).searchParams.get('clip')
  const stored = () => read<Project>(`projects/${projectId}`)
  // The change is made to the stored project, not in the page, so the reload is what brings the
  // small frames into view.
  await reviseProject(page, read, await stored(), shrunk)
  await page.reload()
  await refineClip(page)
  await editAndExport(page)
  await connectInstagram(page, folder)
  await scheduleReel(page, 'Up by noon')

  await page.goto(new URL('/calendar', page.url()).href)
  await press(page, 'Next month')
  const post = page.getByRole('button', { name: /Instagram.*Up by noon/ })
  await expect.poll(() => post.count(), PATIENT).toBe(1)
  expect(await read('credits')).toMatchObject({ balance: 590, held: 0 })
  expect(kavrix.complaints).toEqual([])

  const document = await read<EditorDocument>((await stored()).document.url)
  const [opening, ending] = scenesOf(document) as [VideoClip, VideoClip]
  const [spoken] = Object.values(document.project.captions!.transcripts)
  const breakfast = spoken!.find(({ text }) => text === 'breakfast')!
  // The word is in the sentence that begins at 2.2 seconds; zero digits allow a difference of less
  // than half a second.
  expect(ticksToSeconds(breakfast.startTicks)).toBeCloseTo(3.2, 0)
  const added = document.project.timeline.layers.flatMap(({ clips }) => clips)
  expect(opening.transitionOut?.shader?.type).toBe('cross_dissolve')
  expect(opening.layout?.cells).toHaveLength(1)
  expect(added.filter(({ kind }) => kind === 'text')).toHaveLength(2)
  expect(added.filter(({ kind }) => kind === 'audio')).toHaveLength(1)

  const files = (await readdir(folder)).filter((name) => name.includes('.mp4'))
  expect(files).toEqual([expect.stringContaining('Why did the price of breakfast change')])
  const verdict = await judgeVideo(join(folder, files[0]!))
  // Counts frames up to the end of the last scene. After it only the title goes on, so frames - 1
  // is the last frame that shows the talk.
  const frames = Math.round(FRAME_RATE * ticksToSeconds(ending.startTicks + ending.durationTicks))
  expect(verdict.complaints).toBe('')
  expect(verdict.streams).toMatchObject([
    { codec_name: 'h264', nb_read_frames: String(TITLE_SECONDS * FRAME_RATE), ...SIZE },
    { codec_name: 'aac' },
  ])
  // The clip is three whole sentences of the talk, of which the second was cut.
  const pixels = Buffer.from(verdict.pixels, 'base64')
  // A median blue of about 42 gives 2.1, just before the second sentence begins at 2.2; the last
  // frame, at about 172, gives 8.6, just before the fifth at 8.8.
  expect(talkSecondsOf(pixels, 0)).toBeCloseTo(2.1, 0)
  expect(talkSecondsOf(pixels, frames - 1)).toBeCloseTo(8.6, 0)
  expect(frames / FRAME_RATE).toBeLessThan(TITLE_SECONDS)
})
