/*
 * Gives a project a known composition, exports it through the editor's menu and measures the file
 * that comes out. The composition is made to be measured: numbered film frames show where the cuts
 * fall, a short tone shows the offset of the sound, and flat patches show the colours. Media and
 * project are stored through the service before the editor opens, and the save dialog is prepared
 * before the application starts.
 */
import { readdir } from 'node:fs/promises'
import { join } from 'node:path'

import {
  ffmpegFixture,
  frameNumberOf,
  judgeVideo,
  videoFixture,
} from '@kavrix/desktop-media/testing'
import type { MediaReference } from '@kavrix/editor-document'
import { audio, image, project, seconds, video } from '@kavrix/editor-document/testing'
import type { Project, ProjectsPage } from '@kavrix/service-records'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'
import { acceptSaveDialogs } from './save-dialog.ts'
import { serveMedium } from './served-media.ts'
import { readerOf, reviseProject } from './service-reader.ts'

const PATIENT = { timeout: 120_000 }
const SIZE = { width: 160, height: 90 }
/**
 * One second of silence but for a 1000 Hz tone from 0.25 to 0.26 s, so that the start of the sound
 * can be found precisely.
 */
const CLICK = "aevalsrc='if(between(t,0.25,0.26),0.9*cos(2*PI*1000*t),0)':s=48000:d=1"
/** The dark grey would come out as 17 if the file were written in the full range. */
const PATCHES = ['1f1f1f', 'c83232', '32b450', '3366cc', 'ebebeb']
/**
 * 160 / 5 = 32, the side of the generated squares, so the row of patches is drawn without scaling.
 */
const PATCH_SIDE = SIZE.width / PATCHES.length

async function serveMedia(page: Page): Promise<MediaReference[]> {
  const colours = PATCHES.map((hex) => `color=0x${hex}:s=32x32,format=rgb24`)
  const inputs = colours.flatMap((colour) => ['-f', 'lavfi', '-i', colour])
  const inRow = ['-filter_complex', `hstack=${PATCHES.length}`, '-frames:v', '1']
  const [film, click, patches] = await Promise.all([
    videoFixture({ ...SIZE, seconds: 4 }),
    ffmpegFixture('.wav', ['-f', 'lavfi', '-i', CLICK]),
    ffmpegFixture('.png', [...inputs, ...inRow]),
  ])
  return [
    await serveMedium(page, 'film', 'video', film),
    await serveMedium(page, 'song', 'audio', click),
    await serveMedium(page, 'picture', 'image', patches),
  ]
}

/**
 * The position is that of the centre: 80 and 45 let a picture of 160 by 90 fill the frame.
 */
const transform = { x: 80, y: 45, ...SIZE }
/**
 * The film is shown from 0 s, then from 3 s for half a second, then from 1.5 s. The jump ahead and
 * back makes each cut visible in the frame numbers.
 */
const composition = project(
  {
    main: [
      video('a', 0, 1, { transform }),
      video('b', 1, 0.5, { transform, contentInTicks: seconds(3) }),
      video('c', 1.5, 1, { transform, contentInTicks: seconds(1.5) }),
    ],
    patches: [image('patches', 0, 2.5, { transform: { ...transform, y: 16, height: 32 } })],
    sound: [audio('click', 1, 1)],
  },
  { display: { ...SIZE, backgroundColor: '#000000' } },
)

/** The largest difference of any channel in the middle of any patch. */
const patchErrorOf = (data: Uint8Array): number =>
  Math.max(
    ...PATCHES.flatMap((hex, patch) => {
      // Four bytes a pixel, in row 16, the middle of the patches. For the second patch this is (16
      // * 160 + 1.5 * 32) * 4 = 10432.
      const at = (16 * SIZE.width + (patch + 0.5) * PATCH_SIDE) * 4
      return [...Buffer.from(hex, 'hex')].map((value, channel) =>
        Math.abs(data[at + channel]! - value),
      )
    }),
  )

test('ffmpeg finds in an exported file what the project holds', { timeout: 360_000 }, async () => {
  const folder = await acceptSaveDialogs()
  await using kavrix = await openKavrix()
  await kavrix.signIn('alex@kavrix.test')
  const { page } = kavrix
  page.setDefaultTimeout(PATIENT.timeout)
  const read = await readerOf(page)
  const { projectId } = (await read<ProjectsPage>('projects?limit=1')).projects[0]!
  const stored = await read<Project>(`projects/${projectId}`)
  const media = await serveMedia(page)
  await reviseProject(page, read, stored, () => ({ project: composition, media }))
  // The slash cannot stand in a file name; the export is expected to put a hyphen in its place.
  await read(`projects/${projectId}`, { method: 'PATCH', body: { title: 'Q1/Q2' } })

  await page.goto(new URL(`/editor/${projectId}`, page.url()).href)
  await page.getByRole('button', { name: 'Export', exact: true }).click()
  // The wait starts before the export does, so that a notice that shows only briefly is not
  // missed.
  const saved = page.getByText('Video exported').waitFor({ state: 'attached' })
  await page.getByRole('menuitem', { name: 'Export to file…' }).click()
  await saved
  expect((await readdir(folder)).toSorted()).toEqual(['Q1-Q2.mp4', 'zenity'])

  const verdict = await judgeVideo(join(folder, 'Q1-Q2.mp4'))
  expect(verdict.complaints).toBe('')
  // The composition lasts 2.5 s, which makes 75 frames at 30 a second.
  expect(verdict.streams).toMatchObject([
    {
      codec_name: 'h264',
      nb_read_frames: '75',
      pix_fmt: 'yuv420p',
      color_range: 'tv',
      color_space: 'bt709',
      color_primaries: 'bt709',
      color_transfer: 'bt709',
    },
    { codec_name: 'aac', profile: 'LC', sample_rate: '48000', channels: 2 },
  ])
  // The sound clip starts at 1 s and its tone 0.25 s later. One millisecond of difference is
  // allowed.
  expect(Math.abs(verdict.soundStarts[0]! - 1.25)).toBeLessThan(0.001)

  const pixels = Buffer.from(verdict.pixels, 'base64')
  const frameAt = (index: number) => pixels.subarray(index * SIZE.width * SIZE.height * 4)
  // Looks at both sides of each cut. Output frame 30 stands at 1 s, where the film is at 3 s, thus
  // at its frame 90; frame 45 stands at 1.5 s and shows film frame 45 again.
  const shown = [0, 29, 30, 44, 45, 74].map((at) => frameNumberOf({ data: frameAt(at), ...SIZE }))
  expect(shown).toEqual([0, 29, 90, 104, 45, 74])
  // Leaves room for the losses of the encoding, but not for a wrong range: the dark grey is 31,
  // and 17 would be off by 14.
  expect(patchErrorOf(frameAt(40))).toBeLessThanOrEqual(4)
  expect(kavrix.complaints).toEqual([])
})
