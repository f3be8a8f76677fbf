import { setTimeout as sleep } from 'node:timers/promises'

import { editorDocumentFormat, type MediaSource, TICKS_PER_SECOND } from '@kavrix/editor-document'
import {
  newRevisionSchema,
  projectRenderSchema,
  projectSchema,
  projectsPageSchema,
} from '@kavrix/service-records'

import { beginUpload, testVideo } from './test-media.ts'
import type { TestClient } from './test-service.ts'

const clipOf = (id: string, startSecond: number, speed: number) => ({
  kind: 'video',
  id,
  startTicks: startSecond * TICKS_PER_SECOND,
  durationTicks: TICKS_PER_SECOND,
  contentInTicks: TICKS_PER_SECOND,
  speed,
  wrap: 'clamp',
  transform: { x: 160, y: 120, width: 320, height: 180 },
  video: { assetId: 'video' },
  audio: { assetId: 'video' },
})

/** Red letters in the black bar above the picture, during the first second. */
const TITLE = {
  kind: 'text',
  id: 'title',
  startTicks: 0,
  durationTicks: TICKS_PER_SECOND,
  contentInTicks: 0,
  transform: { x: 160, y: 15, width: 1, height: 1 },
  sizing: { mode: 'intrinsic', anchorX: 0.5, anchorY: 0.5 },
  text: {
    value: 'HEADLINE',
    style: {
      fill: '#ff0000',
      fontFamily: 'Archivo Black',
      fontSize: 24,
      align: 'center',
      lineHeight: 1.2,
    },
    runs: [{ start: 0, end: 8, style: {} }],
  },
}

/** Saves a document as the newest revision of the user's first project, and asks for its render. */
export async function requestRenderOf({ ask, outcome }: TestClient, document: object, fps = 30) {
  const { projects } = await ask(projectsPageSchema, 'GET', 'projects?limit=1')
  const { projectId } = projects[0]!
  const path = `projects/${projectId}`
  const { headRevision } = await ask(projectSchema, 'GET', path)
  const base = { baseRevision: headRevision }
  const { revision, upload } = await ask(newRevisionSchema, 'POST', `${path}/revisions`, base)
  await fetch(upload.url, { method: upload.method, body: JSON.stringify(document) })
  await outcome('POST', `${path}/revisions/${revision}/commit`)
  const order = { revision, fps }
  const { id } = await ask(projectRenderSchema, 'POST', `${path}/renders`, order)
  return { projectId, renderPath: `${path}/renders/${id}` }
}

const addressed = (url: string): MediaSource => ({
  type: 'media-storage',
  contentHash: 'hash',
  url,
})

/** Asks for the render of a film of two seconds, cut from this video, or the one at this address. */
export function requestFilmOf(client: TestClient, video: string | MediaSource, fps?: number) {
  const main = { id: 'main', clips: [clipOf('first', 0, 1), clipOf('second', 1, 2)] }
  const layers = [main, { id: 'texts', clips: [TITLE] }]
  const display = { width: 320, height: 240, backgroundColor: '#000000' }
  const source = typeof video === 'string' ? addressed(video) : video
  const document = {
    format: editorDocumentFormat,
    version: 1,
    project: { display, timeline: { fps: 30, mainLayerId: 'main', layers } },
    media: [{ id: 'video', kind: 'video', source }],
  }
  return requestRenderOf(client, document, fps)
}

export async function renderedFilm({ ask }: TestClient, renderPath: string) {
  for (;;) {
    const render = await ask(projectRenderSchema, 'GET', renderPath)
    if (render.status === 'READY' || render.status === 'FAILED') return render
    await sleep(20)
  }
}

export async function renderFilmOf(client: TestClient, video: string | MediaSource, fps = 30) {
  const { projectId, renderPath } = await requestFilmOf(client, video, fps)
  return { projectId, render: await renderedFilm(client, renderPath) }
}

/** A video that the user has just uploaded. */
export async function uploadTake(client: TestClient): Promise<string> {
  const { finish } = await beginUpload(client, await testVideo(5, 'libx264', 'mp4'), 'take.mp4')
  return (await finish()).url!
}

/** The same film, of such a video. */
export async function renderOwnFilm(client: TestClient, fps = 30) {
  return renderFilmOf(client, await uploadTake(client), fps)
}
