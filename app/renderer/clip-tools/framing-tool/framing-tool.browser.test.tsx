/*
 * Runs the framing tool in a real browser against a service, a player and a canvas draft that live
 * in memory. `openTool` builds all three around one delivered document and returns handles to move
 * the player, draft on the canvas and read what was saved. The tests cover stepping through
 * scenes, arrow keys, saving a layout with its crops, following a canvas drag, and sources that
 * cannot be reframed.
 */
import { createEditorDocumentStore, type EditorDocument } from '@kavrix/editor-document'
import { text } from '@kavrix/editor-document/testing'
import { afterEach, expect, it } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { flushClipSaves } from '../../features/clip-documents/index.ts'
import type { Domain, MediaRecord } from '../../foundation/api/index.ts'
import { fixtures } from '../../testing/media-fixtures.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { clipDocumentOf, clipNamed, FULL_SCREEN, shot } from '../framing/testing/test-clips.ts'
import { detectionsOf, faceAt } from '../framing/testing/test-faces.ts'
import { hookTeaserId } from '../hook/index.ts'
import { type ClipsStudio, ClipsStudioContext } from '../studio/index.ts'
import { FramingToolScreen } from './framing-tool-screen.tsx'

const PREFERENCES = 'kavrix.highlights.layoutPreferences'
afterEach(() => localStorage.removeItem(PREFERENCES))

/**
 * One entry per scene after the teaser: a single face, two faces side by side, and none. The
 * expected recommendations follow from these.
 */
const DETECTIONS = detectionsOf([
  [faceAt(0.45, 0.4, 0.32)],
  [faceAt(0.28, 0.4, 0.25), faceAt(0.72, 0.4, 0.25)],
  [],
])

/**
 * The shots run from 0, 2, 6 and 10 seconds. The teaser comes first but is not counted as a scene,
 * so the tool shows three.
 */
const DELIVERED = clipDocumentOf({
  main: [
    shot(hookTeaserId, 0, 2, 40),
    shot('one', 2, 4, 5),
    shot('two', 6, 4, 11),
    shot('none', 10, 4, 21),
  ],
  texts: [text('g_txt_hook', 2, 3, { transform: { x: 540, y: 300, width: 800, height: 200 } })],
})

/**
 * The array is the service's whole memory: a revision's number is its index, and its address is
 * that number as text. It starts with one document at head 0. A save is given number 1, the upload
 * pushes the document to index 1, and the commit then reports head 1. The random project id keeps
 * state held by id from reaching the next test.
 */
function serviceOver(revisions: EditorDocument[], detections: unknown): Domain {
  const projectId = crypto.randomUUID()
  const addressOf = (revision: number) => ({ document: { url: String(revision) } })
  const head = () => ({
    projectId,
    headRevision: revisions.length - 1,
    ...addressOf(revisions.length - 1),
  })
  const projects = {
    get: async () => head(),
    revisions: async () => [{ revision: 0, author: 'AGENT' }],
    revision: async (_: string, revision: number) => addressOf(revision),
    readDocument: async (url: string) => revisions[Number(url)],
    createRevision: async () => ({ revision: revisions.length }),
    uploadRevisionDocument: async (_: unknown, body: string) => revisions.push(JSON.parse(body)),
    commitRevision: async () => head(),
  }
  return {
    getProjectsContext: () => projects,
    getProjectDetectionsContext: () => ({
      forProject: async () => [{ mediaId: 'source', detections }],
    }),
  } as unknown as Domain
}

/**
 * A seek calls its listeners before it returns, so a test can read the new time right after a
 * click or key.
 */
function createPlayer() {
  const listeners = new Set<() => void>()
  let time = 0
  return {
    isPlaying: false,
    getCurrentTime: () => time,
    subscribeTime: (listener: () => void) => {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    seek(seconds: number) {
      time = seconds
      for (const listener of listeners) listener()
    },
  }
}

/**
 * Only the media record takes `width`. The video stays 160 by 90, so a test can claim another
 * shape without making another film.
 */
async function openTool({ detections = DETECTIONS as unknown, width = 160 } = {}) {
  const revisions = [DELIVERED]
  const domain = serviceOver(revisions, detections)
  // The service ignores the id it is asked for, so an empty one is enough to learn the random one.
  const { projectId } = await domain.getProjectsContext().get('')
  const url = await fixtures.videoFixture({
    width: 160,
    height: 90,
    seconds: 26,
    framesPerSecond: 5,
  })
  const media = { mediaId: 'source', width, height: 90, playback: { url } } as MediaRecord
  const playback = createPlayer()
  const canvasDraft = createEditorDocumentStore(DELIVERED)
  const { container } = mountScreen(
    <ClipsStudioContext value={{ playback, canvasDraft } as unknown as ClipsStudio}>
      <input aria-label="Elsewhere" />
      <div style={{ width: 352 }}>
        <FramingToolScreen projectId={projectId} media={media} />
      </div>
    </ClipsStudioContext>,
    domain,
  )
  // Edits are saved later, so the pending ones are flushed before the newest revision is read.
  const saved = async () => {
    await flushClipSaves(projectId)
    return revisions.at(-1)!
  }
  return { container, playback, canvasDraft, saved }
}

/**
 * Finds the section by its heading and keeps the order of the buttons, since the order is what the
 * tests compare.
 */
const recommended = () =>
  page
    .getByRole('region', { name: 'Recommended for this scene' })
    .getByRole('button')
    .elements()
    .map(({ textContent }) => textContent)

const layout = (name: string) => page.getByRole('button', { name, exact: true })
const box = (number: number) => page.getByRole('group', { name: `Box ${number}` })
/**
 * The box is placed in percent, so '25%' becomes 25.
 */
const leftOf = (number: number) => parseFloat((box(number).element() as HTMLElement).style.left)

it('steps through the scenes behind a teaser, with the layouts and the picture of each', async () => {
  const { container, playback } = await openTool()
  // The fourth byte of a pixel is its opacity. Zero means that nothing has been drawn there yet,
  // and the result is then undefined, which lets the polls wait for a real picture.
  const pictureOf = (index: number) => {
    const canvas = container.querySelectorAll('canvas')[index]
    return canvas?.getContext('2d')!.getImageData(20, 20, 1, 1).data[3]
      ? canvas.toDataURL()
      : undefined
  }
  await expect.element(page.getByText('Scene 1 of 3')).toBeVisible()
  await expect.element(layout('Previous scene')).toBeDisabled()
  await expect.poll(() => [pictureOf(0), pictureOf(1)].every(Boolean)).toBe(true)
  const first = pictureOf(0)

  await layout('Next scene').click()
  // The second scene starts at 6, and the tool lands 0.05 seconds inside it.
  expect(playback.getCurrentTime()).toBeCloseTo(6.05)
  await expect.poll(recommended).toEqual(['Split in two', 'Square over picture', 'Strip on top'])
  await expect.poll(() => pictureOf(0)).not.toBe(first)

  // The first key goes from scene 2 to 3, the second stays at the last scene, and the one with
  // Shift does nothing.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{Shift>}{ArrowLeft}{/Shift}')
  // With the focus in a text field, the arrow belongs to the field, so the scene must stay at 3.
  await page.getByLabelText('Elsewhere').click()
  await userEvent.keyboard('{ArrowLeft}')
  await expect.element(page.getByText('Scene 3 of 3')).toBeVisible()
  expect(recommended()).toEqual(['Whole picture', 'Full screen', 'Centred square'])
})

it('hears no arrow keys while it is closed', async () => {
  const { container, playback } = await openTool()
  await expect.element(page.getByText('Scene 1 of 3')).toBeVisible()
  // Sent straight to the window, the key gets past the browser's own handling of inert content, so
  // the tool itself has to ignore it.
  const press = () => window.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight' }))
  const before = playback.getCurrentTime()
  container.inert = true
  press()
  expect(playback.getCurrentTime()).toBe(before)
  container.inert = false
  press()
  expect(playback.getCurrentTime()).toBeCloseTo(6.05)
})

it("saves a layout and its dragged crops, moves the headline, and returns to the assistant's", async () => {
  const { playback, saved } = await openTool()
  await layout('Split in two').click()
  // The player stood at 0, in the teaser. Choosing a layout takes it into the scene being changed,
  // which starts at 2.
  expect(playback.getCurrentTime()).toBeCloseTo(2.05)
  expect(localStorage.getItem(PREFERENCES)).toBe('{"camera:1":"5"}')

  // The button lies above and to the left of the box, so the drag goes past the picture's corner
  // and the crop stops at left 0, top 0.
  await userEvent.dragAndDrop(box(1), layout('Previous scene'), { force: true, steps: 3 })
  await expect.poll(() => leftOf(1)).toBe(0)
  const split = await saved()
  expect(clipNamed(split, 'one')).toMatchObject({
    crop: { left: 0, top: 0 },
    layout: { presetId: '5' },
  })
  // A layout belongs to one scene, so the next shot must be unchanged.
  expect(clipNamed(split, 'two')).toEqual(clipNamed(DELIVERED, 'two'))
  // The headline was delivered at y 300 and has to move for the split layout.
  expect(clipNamed(split, 'g_txt_hook').transform.y).toBe(960)

  await layout('Full screen').click()
  await expect.element(layout('Full screen')).toHaveAttribute('aria-pressed', 'true')
  // Full equality: the earlier layout and crops must leave no trace in the shot.
  expect(clipNamed(await saved(), 'one')).toEqual(clipNamed(DELIVERED, 'one'))
})

it("follows a drag on the player's canvas, and does without a damaged detection file", async () => {
  const { canvasDraft } = await openTool({ detections: { ...DETECTIONS, face_fps: 1e12 } })
  await layout('Next scene').click()
  // This scene has two faces, yet 'Split in two' is missing from the front: the damaged file is
  // left out as a whole.
  expect(recommended()).toEqual(['Full screen', 'Centred square', 'Whole picture'])

  // The crop leaves 1 - 0.5 - 0.18359375 = 0.31640625 of the width, the share that a 9:16 window
  // takes of a 16:9 picture at full height.
  const crop = { ...FULL_SCREEN.crop, left: 0.5, right: 0.18359375 }
  const { project } = clipDocumentOf({ main: [shot('two', 0, 4, 11, { crop })] })
  canvasDraft.draft(() => ({ project, dropped: [] }))
  await expect.poll(() => leftOf(1)).toBe(50)
  // Without an argument the draft ends, and the box returns from 50 to its saved place.
  canvasDraft.draft()
  await expect.poll(() => leftOf(1)).toBe(25)
})

it('says that a source which is not wider than high cannot be reframed', async () => {
  await openTool({ width: 90 })
  await expect.element(page.getByText(/can't be reframed/)).toBeVisible()
})
