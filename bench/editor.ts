/**
 * Whether the editor follows the hand in a project of 5,000 items as it does in one of 100, and how
 * soon the thumbnails of a two-hour file are sharp. Run with `node bench/editor.ts`; the waveform is
 * measured by `node bench/engine.ts waveform`.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

import { ffmpegFixture, videoFixture } from '@kavrix/desktop-media/testing'
import { type EditorDocument, TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Project, ProjectsPage } from '@kavrix/service-records'

import { startPageWithService } from '../app/scripts/testing/page-with-service.ts'
import { readerOf, reviseProject } from '../e2e/service-reader.ts'
import { largeDocument, videoClip } from './editor/large-document.ts'
import { createTimelineWork, startThreadClock } from './editor/timeline-work.ts'
import { sendFile } from './engine/send-file.ts'
import { report } from './report.ts'

const LONG_SECONDS = 7200

async function twoHoursOf(width: number, height: number): Promise<string> {
  const options = ['-b:v', '300k', '-b:a', '32k']
  const minute = await videoFixture({ width, height, keyframeInterval: 60, seconds: 60, options })
  return ffmpegFixture('.mp4', ['-stream_loop', '119', '-i', minute, '-c', 'copy'])
}

const [smallFilm, longFilm] = await Promise.all([twoHoursOf(160, 90), twoHoursOf(1280, 720)])
const server = createServer((request, response) => {
  response.setHeader('Access-Control-Allow-Origin', '*')
  response.setHeader('Access-Control-Expose-Headers', '*')
  response.setHeader('Cache-Control', 'no-store')
  void sendFile(request.url!.startsWith('/long') ? longFilm : smallFilm, request, response)
})
await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`

const { page, signIn, close } = await startPageWithService()
page.setDefaultTimeout(120_000)
await page.setViewportSize({ width: 1024, height: 680 })
const session = await page.context().newCDPSession(page)
await session.send('Page.enable')
await session.send('Page.setBypassCSP', { enabled: true })
const now = await startThreadClock(session)
const work = createTimelineWork(page, now)
await page.goto('/')
await signIn('alex@kavrix.test')
await page.waitForURL(/home$/)
const read = await readerOf(page)
const { projectId } = (await read<ProjectsPage>('projects?limit=1')).projects[0]!

const button = (name: string) => page.getByRole('button', { name, exact: true })
const untilSharp = () =>
  page.waitForFunction(`(() => {
    const inView = [...document.querySelectorAll('[data-timeline] canvas[aria-hidden]')]
      .filter((still) => still.getBoundingClientRect().left < innerWidth)
    return inView.length > 0 && !inView.some((still) => still.matches('.still-pending'))
  })()`)

/** Gives the main thread's milliseconds until the editor can be used. */
async function open(document: EditorDocument): Promise<number> {
  await page.goto('/projects')
  await reviseProject(page, read, await read<Project>(`projects/${projectId}`), () => document)
  await page.goto(`/editor/${projectId}`, { waitUntil: 'commit' })
  const start = await now()
  await page.waitForSelector('[aria-label=Saved]:enabled')
  return (await now()) - start
}

async function measureProject(share: number) {
  const opening = await open(largeDocument(share, origin))
  await work.zoomIn()
  await untilSharp()
  const elements = await page.locator('[data-timeline] *').count()
  const milliseconds = {
    opening,
    'a step of dragging a text': await work.dragText(),
    'a step of dragging on the main row': await work.dragMainClip(),
    'a step of trimming': await work.trim(),
    'a step of scrolling': await work.scroll(),
    'a step of zooming': await work.zoom(),
  }
  return { elements, milliseconds: new Map(Object.entries(milliseconds)) }
}

async function measureLargeProject(): Promise<void> {
  const small = await measureProject(1 / 50)
  const large = await measureProject(1)
  report('mounted elements, large against small', 1.2, large.elements, small.elements)
  for (const [what, milliseconds] of large.milliseconds) {
    report(`ms for ${what}, large against small`, 3, milliseconds, small.milliseconds.get(what)!)
  }
  await untilSharp()
  const one = await work.dragText()
  await work.selectTexts()
  await untilSharp()
  report('ms for a step of dragging 1,000 clips against one', 5, await work.dragText(), one)
  // The first play also opens decoders and compiles shaders, which neither side should pay for.
  await work.play()
  await untilSharp()
  const expanded = await work.play()
  await button('Collapse timeline').click()
  report('ms for a played frame, timeline open against collapsed', 1.2, expanded, await work.play())
}

/** Against the platform's own player, which seeks to as many places of the same stretches. */
async function measureThumbnails(): Promise<void> {
  const { project, ...envelope } = largeDocument(0)
  const { captioned: _captioned, ...film } = videoClip(0)
  const clips = [{ ...film, durationTicks: LONG_SECONDS * TICKS_PER_SECOND }]
  const url = `${origin}/long.mp4`
  await open({
    ...envelope,
    project: {
      display: project.display,
      timeline: { ...project.timeline, layers: [{ id: 'main', clips }] },
    },
    media: [{ id: 'film-0', kind: 'video', source: { type: 'url', url } }],
  })
  const start = performance.now()
  await page.waitForSelector('.still-pending', { state: 'attached' })
  await untilSharp()
  const milliseconds = performance.now() - start
  const count = await page.locator('[data-testid=timeline-minimap] canvas').count()
  const times = [
    ...Array.from(
      { length: count },
      (_, slot) => Math.round(((slot + 0.5) * LONG_SECONDS) / count / 16) * 16,
    ),
    ...Array.from({ length: 16 }, (_, slot) => Math.round((slot + 0.5) * 5.7)),
  ]
  await page.goto('/projects')
  const plain = await page.evaluate<number>(`(async () => {
    const video = Object.assign(document.createElement('video'), { src: '${url}' })
    await new Promise((resolve) => (video.onloadeddata = resolve))
    const start = performance.now()
    for (const time of ${JSON.stringify(times)}) {
      video.currentTime = time
      await new Promise((resolve) => (video.onseeked = resolve))
    }
    return performance.now() - start
  })()`)
  report('ms until filmstrip and minimap are sharp, against plain seeking', 3, milliseconds, plain)
}

try {
  await measureLargeProject()
  await measureThumbnails()
} finally {
  await close()
  server.close()
}
