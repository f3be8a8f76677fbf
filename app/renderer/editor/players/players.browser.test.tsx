import type { videoFixture } from '@kavrix/desktop-media/testing'
import { frameNumberOf } from '@kavrix/desktop-media/testing/frame-number'
import {
  type EditorDocument,
  editorDocumentFormat,
  type MediaReference,
  removeItem,
} from '@kavrix/editor-document'
import { project, video } from '@kavrix/editor-document/testing'
import { StrictMode, useEffect, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { commands, page, userEvent } from 'vitest/browser'

import { createDomain } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import type { ResolveMediaPaths } from '../media-resolution/index.ts'
import { type DocumentCanvasState, DocumentCanvasView, useDocumentCanvas } from './canvas/index.ts'
import { DocumentPlayerView, useDocumentPlayer } from './player/index.ts'
import { renderPosterFrame } from './poster-frame.ts'

const SIZE = { width: 160, height: 90 }
const fixtures = commands as unknown as { videoFixture: typeof videoFixture }

const stored = (id: string): MediaReference => ({
  id,
  kind: 'video',
  source: { type: 'url', url: `gs://bucket/${id}` },
})

/** Signs the film and nothing else. */
const signFilm: ResolveMediaPaths = async () => {
  const url = await fixtures.videoFixture({ ...SIZE, seconds: 4 })
  return { 'gs://bucket/film': { url, expiresAt: '2999-01-01' } }
}

/** Two seconds of each medium, one after the other. */
function documentOf(...assetIds: string[]): EditorDocument {
  const transform = { x: 80, y: 45, ...SIZE }
  const main = assetIds.map((assetId, index) =>
    video(assetId, index * 2, 2, { transform, video: { assetId } }),
  )
  const display = { ...SIZE, backgroundColor: '#000000' }
  const media = assetIds.map(stored)
  return {
    format: editorDocumentFormat,
    version: 1,
    project: project({ main }, { display }),
    media,
  }
}

function frameIn(picture: CanvasImageSource): number {
  const context = new OffscreenCanvas(SIZE.width, SIZE.height).getContext('2d')!
  context.drawImage(picture, 0, 0, SIZE.width, SIZE.height)
  return frameNumberOf(context.getImageData(0, 0, SIZE.width, SIZE.height))
}

function Player(inputs: Parameters<typeof useDocumentPlayer>[0]) {
  return <DocumentPlayerView player={useDocumentPlayer(inputs)} className="w-60" />
}

test('the player tries again, seeks without losing its slider, and plays past a missing medium', async () => {
  let isOnline = false
  const resolveMedia: ResolveMediaPaths = (paths) =>
    isOnline ? signFilm(paths) : Promise.reject(new Error('offline'))
  const player = <Player document={documentOf('film', 'lost')} resolveMedia={resolveMedia} />
  const { container } = mountScreen(<StrictMode>{player}</StrictMode>, createDomain())
  const play = page.getByRole('button', { name: 'Play' })
  await expect.element(page.getByText("We couldn't play this video.")).toBeVisible()
  await expect.element(play).toBeDisabled()

  isOnline = true
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect
    .element(page.getByText("1 file couldn't be opened. Its clips play blank."))
    .toBeVisible()
  await expect.element(play).toBeEnabled()

  page.getByRole('slider').element().focus()
  await userEvent.keyboard('{ArrowRight>5/}')
  await expect.poll(() => frameIn(container.querySelector('canvas')!)).toBe(5)

  await play.click()
  await expect.element(page.getByText('0:04 / 0:04')).toBeVisible()
  await expect.element(play).toBeEnabled()
})

test('a film that plays goes on from where its slider is moved', async () => {
  const film = documentOf('film')
  const main = [video('film', 0, 600, { transform: { x: 80, y: 45, ...SIZE } })]
  const document = { ...film, project: project({ main }, { display: film.project.display }) }
  mountScreen(<Player document={document} resolveMedia={signFilm} />, createDomain())
  await page.getByRole('button', { name: 'Play' }).click()
  await expect.element(page.getByRole('button', { name: 'Pause' })).toBeVisible()
  page.getByRole('slider').element().focus()
  await userEvent.keyboard('{End}')
  await expect.element(page.getByText('10:00 / 10:00')).toBeVisible()
})

type OwnerProps = {
  initial: EditorDocument
  onState: (state: DocumentCanvasState, document: EditorDocument) => void
  size?: { width: number; height: number }
}

function CanvasOwner({ initial, onState, size = SIZE }: OwnerProps) {
  const [document, onChange] = useState(initial)
  const state = useDocumentCanvas({
    document,
    onChange,
    resolveMediaPaths: signFilm,
    projectId: 'p',
  })
  useEffect(() => onState(state, document))
  return (
    <div style={size}>
      <DocumentCanvasView canvas={state.canvas} />
    </div>
  )
}

test('the canvas plays past a missing medium, hands edits back, and reopens where it was', async () => {
  const onState = vi.fn<OwnerProps['onState']>()
  const state = () => onState.mock.lastCall![0]
  const owner = <CanvasOwner initial={documentOf('lost', 'film')} onState={onState} />
  mountScreen(<StrictMode>{owner}</StrictMode>, createDomain())
  await expect.poll(() => state().canvas.host.editor).toBeDefined()
  expect(state().canvas.host.mediaFailures).toMatchObject([{ assetId: 'lost' }])
  await expect.poll(() => state().controls.status).toBe('ready')
  expect(state().missingMedia).toEqual(['lost'])
  state().controls.play()
  await expect.poll(() => frameIn(state().canvas.canvasRef.current!)).toBeGreaterThan(0)
  state().controls.pause()

  state().canvas.host.apply((current) => removeItem(current, 'lost'))
  await expect
    .poll(() => onState.mock.lastCall![1].project.timeline.layers[0]?.clips.length)
    .toBe(1)
  expect(state().missingMedia).toEqual([])
  const first = state().canvas.host.editor!
  await first.seek(state().controls.durationSeconds - 0.5)

  state().retry()
  await expect.poll(() => ![first, undefined].includes(state().canvas.host.editor)).toBe(true)
  await expect.poll(() => frameIn(state().canvas.canvasRef.current!)).toBe(45)
  await expect(first.play()).rejects.toThrow('Native preview is disposed')
})

test('a place that is asked for while the canvas opens is the first that it shows', async () => {
  const onState = vi.fn<OwnerProps['onState']>()
  const state = () => onState.mock.lastCall![0]
  mountScreen(<CanvasOwner initial={documentOf('film')} onState={onState} />, createDomain())
  expect(state().canvas.host.editor).toBeUndefined()
  state().controls.seek(1)
  await expect.poll(() => frameIn(state().canvas.canvasRef.current!)).toBe(30)
})

test('the canvas covers a frame whose size is no whole number of pixels', async () => {
  const size = { width: 160.5, height: 90.28125 }
  const onState = vi.fn<OwnerProps['onState']>()
  const owner = <CanvasOwner initial={documentOf('film')} onState={onState} size={size} />
  mountScreen(owner, createDomain())
  const shown = () => onState.mock.lastCall![0].canvas.canvasRef.current!.getBoundingClientRect()
  await expect.poll(() => shown().width).toBeGreaterThan(size.width)
  await expect.poll(() => shown().height).toBeGreaterThan(size.height)
  expect(shown().width).toBeLessThan(size.width + 1)
})

test('what was done by hand on the canvas is undone by key, also once its owner has it', async () => {
  const onState = vi.fn<OwnerProps['onState']>()
  const owned = () => onState.mock.lastCall![1].project.timeline.layers[0]!.clips.length
  const canvas = () => onState.mock.lastCall![0].canvas
  mountScreen(
    <CanvasOwner initial={documentOf('film', 'lost')} onState={onState} />,
    createDomain(),
  )
  await expect.poll(() => canvas().host.editor).toBeDefined()
  canvas().host.apply((current) => removeItem(current, 'lost'))
  await expect.poll(owned).toBe(1)
  await userEvent.keyboard('{Control>}z{/Control}')
  await expect.poll(owned).toBe(2)
  await userEvent.keyboard('{Control>}{Shift>}z{/Shift}{/Control}')
  await expect.poll(owned).toBe(1)
})

test('the poster is a JPEG of the frame at one second, and needs all media', async () => {
  const poster = await renderPosterFrame(documentOf('film'), signFilm)
  expect(poster.type).toBe('image/jpeg')
  expect(frameIn(await createImageBitmap(poster))).toBe(30)
  await expect(renderPosterFrame(documentOf('lost'), signFilm)).rejects.toThrow(
    'could not be opened',
  )
})
