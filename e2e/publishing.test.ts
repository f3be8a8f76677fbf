/*
 * Schedules an edited clip as a post and checks that the posted video shows and sounds like what
 * was confirmed. The project is first cut to half a second on black with a logo and a song, so
 * bright pixels and sound have few possible sources. The upload is then held back while the clip
 * is edited again, another clip is selected and the page starts anew. At the end, the picture
 * taken at confirmation is compared with the posted one; `inkOf` reads both at the same small
 * size.
 */
import type { DesktopMediaFile } from '@kavrix/desktop-bridge'
import { ffmpegFixture, soundFixture } from '@kavrix/desktop-media/testing'
import type { EditorDocument, MediaReference, VideoClip } from '@kavrix/editor-document'
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import { audio, image } from '@kavrix/editor-document/testing'
import type { Project, ProjectsPage, Publication } from '@kavrix/service-records'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { type OpenKavrix, openKavrix } from './open-kavrix.ts'
import { readerOf, reviseProject } from './service-reader.ts'

const PATIENT = { timeout: 120_000 }
const CLIP = 'What the locals drink'
const OTHER_CLIP = 'A queue worth joining'
const PREVIEW = 'main canvas[role=img]'
const POSTED_VIDEO = '[role=dialog] video'

/** Ten hours behind all year: its evening is the next day in UTC. */
const TIME_ZONE = 'Pacific/Honolulu'
/**
 * Must agree with `TIME_ZONE`, and must have two digits, because it is pasted into an offset as
 * `-10:00`.
 */
const HOURS_BEHIND = 10

const WHITE_SQUARE = '-f lavfi -i color=white:size=48x48 -frames:v 1'.split(' ')
/** In the lower half of what `inkOf` reads: the middle of the logo. */
const LOGO_PIXEL = 150 * 180 + 10

/** As the editor names files of this computer. */
async function ownFiles(kavrix: OpenKavrix): Promise<MediaReference[]> {
  await kavrix.chooseFiles([await ffmpegFixture('.png', WHITE_SQUARE), await soundFixture()])
  // Runs in the page because `File` objects cannot leave it; only the plain records that
  // registering gives come back.
  const files = await kavrix.page.evaluate<DesktopMediaFile[]>(
    `kavrixDesktop.media.register([...document.getElementById('chosen').files])`,
  )
  // The kind doubles as the id, which is how `shortened` can ask for the assets `image` and
  // `audio`. Two files of the same kind would therefore clash.
  return files.map(({ kind, hash }) => ({
    id: kind,
    kind,
    source: { type: 'local', contentHash: hash },
  }))
}

/** Half a second on black: only text and a logo are bright, and only a song is heard. */
function shortened({ project, media }: EditorDocument, own: MediaReference[]) {
  const durationTicks = TICKS_PER_SECOND / 2
  const { video, contentInTicks: startTicks } = project.timeline.layers[0]!.clips[0] as VideoClip
  // A transcript belongs to the asset, not to the timeline, so the word starts at the clip's
  // offset into its content. With an offset of 3 seconds it lasts from 3 to 3.5.
  const words = [{ text: 'Tonight', startTicks, endTicks: startTicks + durationTicks }]
  // Each layer keeps its first clip only. A video clip stays, transparent and mute, instead of
  // being removed, since the transcript is keyed by its asset.
  const layers = project.timeline.layers.map((layer) => {
    const clip = { ...layer.clips[0]!, durationTicks }
    return {
      ...layer,
      clips: [clip.kind === 'video' ? { ...clip, opacity: 0, audio: undefined } : clip],
    }
  })
  // In a frame of 1080 by 1920, inkOf's copy is a sixth of the size: x 60 and y 1860 become column
  // 10 and row 310, which is row 150 of the lower half, the place `LOGO_PIXEL` names.
  const transform = { x: 60, y: 1860, width: 48, height: 48 }
  const logo = image('logo', 0, 0.5, { transform, image: { assetId: 'image' } })
  const song = audio('song', 0, 0.5, { audio: { assetId: 'audio' } })
  layers.push({ id: 'logo', clips: [logo] }, { id: 'song', clips: [song] })
  const captions = { ...project.captions!, transcripts: { [video.assetId]: words } }
  return {
    project: { ...project, captions, timeline: { ...project.timeline, layers } },
    media: [...media, ...own],
  }
}

/** Which pixels of a small copy are bright: in the headline's half, and in the caption's. */
async function inkOf(page: Page, selector: string): Promise<boolean[][]> {
  // Gives an empty list when no bitmap can be made, for instance while the element is missing, so
  // callers can simply poll. An error while reading the pixels still fails. Brightness is judged
  // by the red channel alone, which is enough for light shapes on black. The selector stands
  // between single quotes and must not contain any.
  const ink = await page.evaluate<boolean[]>(`createImageBitmap(
    document.querySelector('${selector}'), { resizeWidth: 180, resizeHeight: 320, resizeQuality: 'high' },
  ).then((picture) => {
    const context = new OffscreenCanvas(180, 320).getContext('2d')
    context.drawImage(picture, 0, 0)
    const { data } = context.getImageData(0, 0, 180, 320)
    return Array.from({ length: 180 * 320 }, (_, pixel) => data[4 * pixel] > 128)
  }, () => [])`)
  // The 57,600 pixels are listed row by row, so cutting the list in the middle separates rows 0 to
  // 159 from rows 160 to 319.
  return [ink.slice(0, ink.length / 2), ink.slice(ink.length / 2)]
}

/**
 * Gives the highest sample of the first channel. The samples are spread into arguments of
 * `Math.max`, which suits a clip this short: half a second at 48,000 a second is 24,000 of them.
 */
const loudestIn = (page: Page): Promise<number> =>
  page.evaluate(`(async ({ src }) => {
    const bytes = await (await fetch(src)).arrayBuffer()
    const sound = await new OfflineAudioContext(1, 1, 48000).decodeAudioData(bytes)
    return Math.max(...sound.getChannelData(0))
  })(document.querySelector('${POSTED_VIDEO}'))`)

/** The share of all ink that both pictures have, for the half where it is least; 0 without ink. */
function likenessOf(one: boolean[][], other: boolean[][]): number {
  // If 100 pixels are bright in one picture, 80 in the other and 70 in both, the share is 70 /
  // 110, about 0.64. Taking the smaller half keeps a matching caption from hiding a wrong
  // headline.
  const shares = one.map((half, index) => {
    const both = half.filter((isInk, pixel) => isInk && other[index]![pixel]).length
    const either = half.filter((isInk, pixel) => isInk || other[index]![pixel]).length
    return both / either || 0
  })
  return Math.min(...shares)
}

test(
  'an edited clip is posted once, as it was seen, with files of this computer, at the chosen time',
  { timeout: 600_000 },
  async () => {
    await using kavrix = await openKavrix()
    await kavrix.signIn('alex@kavrix.test')
    const { page } = kavrix
    page.setDefaultTimeout(PATIENT.timeout)
    const session = await page.context().newCDPSession(page)
    await session.send('Emulation.setTimezoneOverride', { timezoneId: TIME_ZONE })
    // `exact` has no effect on a regular expression, so such a name still matches in part.
    const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
    const option = (name: string) => page.getByRole('option', { name, exact: true })

    const read = await readerOf(page)
    const { projects } = await read<ProjectsPage>('projects?limit=100')
    const { projectId, collectionId } = projects.find(({ title }) => title === CLIP)!
    const own = await ownFiles(kavrix)
    const project = await read<Project>(`projects/${projectId}`)
    await reviseProject(page, read, project, (document) => shortened(document, own))
    // A full load makes the editor start from the revision just saved, not from a document it may
    // already hold.
    await page.goto(new URL(`/collection/${collectionId}?clip=${projectId}`, page.url()).href)
    await page.getByRole('tab', { name: 'Hook' }).click()
    const preview = () => inkOf(page, PREVIEW)
    await expect
      .poll(async () => (await preview()).every((half) => half.includes(true)), PATIENT)
      .toBe(true)
    const changeHook = async (text: string) => {
      // The new text counts as drawn when the poorer half has less than half its ink in common
      // with the old picture. Ink in both halves is required too, since a canvas that is blank for
      // a moment would also have a likeness of 0.
      const before = await preview()
      await page.getByRole('textbox', { name: 'What it says' }).fill(text)
      await expect
        .poll(async () => {
          const edited = await preview()
          return edited.every((half) => half.includes(true)) && likenessOf(edited, before) < 0.5
        }, PATIENT)
        .toBe(true)
    }
    await changeHook('Last call')

    // No file is sent until the clip has changed once more, and another one is selected.
    const isElsewhere = Promise.withResolvers<void>()
    // Listens before anything is shared, because a request that has already gone out would not be
    // found. It resolves once the request is made, even while the route below holds it back.
    const isSending = page.waitForRequest(/\/media\/uploads$/)
    await page.route(/\/media\/uploads$/, (route) =>
      isElsewhere.promise.then(() => route.continue()),
    )
    await button('Share').click()
    await button(/Publish to TikTok/).click()
    await page.getByRole('textbox', { name: 'Description' }).fill('For the last evening')
    for (const [name, choice] of [
      ['Visibility', 'Everyone'],
      ['Type', 'News'],
    ] as const) {
      await page.getByRole('combobox', { name }).click()
      await option(choice).click()
    }
    await page.getByText('Program').click()
    await button('Date and time').click()
    await button(/next month/i).click()
    // The last day of next month lies ahead whenever the test runs. It also makes the time zone
    // matter most: 20:30 on that evening is 06:30 UTC in the month after.
    const lastDay = page.locator('[role=gridcell]:not([data-outside])').last()
    const day = (await lastDay.getAttribute('data-day'))!
    await lastDay.getByRole('button').click()
    await button(/^\d\d:\d\d$/).click()
    await page.getByRole('listbox', { name: 'Hours' }).locator(option('20')).click()
    await page.getByRole('listbox', { name: 'Minutes' }).locator(option('30')).click()
    await page.keyboard.press('Escape')
    await button('Done').click()
    await page.getByText('Scheduling...').waitFor()
    // The picture that the post is measured against, so it has to be taken before the hook changes
    // again.
    const seen = await preview()
    await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click()
    await isSending
    const headRevision = async () => (await read<Project>(`projects/${projectId}`)).headRevision
    const confirmed = await headRevision()
    await changeHook('Nobody may read this')
    // Waits until the service has the later edit. Only then is there a newer revision that the
    // post could wrongly pick up.
    await expect.poll(headRevision, PATIENT).toBeGreaterThan(confirmed)
    await page
      .getByRole('navigation', { name: 'Results' })
      .getByTitle(OTHER_CLIP, { exact: true })
      .click()
    await page.getByRole('heading', { name: OTHER_CLIP, level: 1 }).waitFor()

    // Any choice of a language starts the page again, and nobody is asked about a post that goes on.
    await button(/alex/i).first().click()
    await page.getByRole('menuitem', { name: 'Language' }).click()
    await page.getByRole('menuitemcheckbox', { name: 'English' }).click()
    await page.getByText('Your post is being prepared').waitFor()
    // Starts waiting before the upload is let go, so that a notice shown briefly is not missed.
    const posted = page.getByText('Post scheduled').waitFor({ state: 'attached' })
    isElsewhere.resolve()
    await posted

    await page.goto(new URL(`/calendar?from=${day.slice(0, 7)}`, page.url()).href)
    // A date without a time is read as midnight UTC. Formatting it in UTC as well keeps the day
    // the same wherever the test runs.
    const dayName = new Date(day).toLocaleDateString('en', { dateStyle: 'medium', timeZone: 'UTC' })
    await button(dayName)
      .locator('..')
      .getByRole('button', { name: /^20:30 TikTok · For the last/ })
      .click()
    await button('Play video').waitFor()
    // The pixels of a video from another origin cannot be read; those of its copy can.
    await page.evaluate(`(async (video) => {
    video.src = URL.createObjectURL(await (await fetch(video.src, { cache: 'no-store' })).blob())
    video.currentTime = 0.01
  })(document.querySelector('${POSTED_VIDEO}'))`)
    await expect
      .poll(async () => likenessOf(seen, await inkOf(page, POSTED_VIDEO)), PATIENT)
      .toBeGreaterThan(0.75)
    // Checked apart from the likeness, because the logo covers only about 8 by 8 pixels of the
    // small copy and its absence would hardly lower the share.
    expect([seen, await inkOf(page, POSTED_VIDEO)].map(([, low]) => low![LOGO_PIXEL])).toEqual([
      true,
      true,
    ])
    // The video's `src` now points to the copy made above, so this reads the posted sound from it.
    // The clip's own sound was removed, which leaves the song as the one to be heard.
    expect(await loudestIn(page)).toBeGreaterThan(0.05)

    const { schedulePublications } = await read<{ schedulePublications: Publication[] }>(
      'socials/publications',
    )
    const scheduleAt = new Date(`${day}T20:30-${HOURS_BEHIND}:00`).toISOString()
    // The array must match in length too, so a second post with this title would fail here.
    expect(
      schedulePublications.filter(({ title }) => title === 'For the last evening'),
    ).toMatchObject([{ scheduleAt, status: 'PENDING' }])
    expect(kavrix.complaints).toEqual([])
  },
)
