/*
 * Runs the project media panel in a browser page against a test host, a hand-made upload intake
 * and a hand-made service. The open function mounts the panel and returns the parts that tests
 * inspect: recorded calls, failures and the project's items. The tests follow a medium through
 * listing, placing and removal, then cover uploads, projects that can only be viewed, and sending
 * from a phone. Outcomes are polled, because the library answers asynchronously.
 */
import { type MediaReference, replaceClip } from '@kavrix/editor-document'
import { project, seconds, video } from '@kavrix/editor-document/testing'
import type { OpenedMedia } from '@kavrix/engine'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import type { Domain, UserEvent, UserEventsSubscription } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import type { IntakeUpload } from '../../intake/index.ts'
import { createTestHost, OverHost, type TestHostOptions } from '../../testing/index.ts'
import { MyMediaPanel } from './my-media-panel.tsx'

const urlOf = (name: string) => `https://storage.localhost:47600/kavrix-media/${name}`

const used = (id: string, source: MediaReference['source']): MediaReference => ({
  id,
  kind: 'video',
  source,
})

/**
 * One medium for each way of matching: film by storage path, hashed by content hash, local by
 * neither, although its hash is that of the library's unused item. The last, behind, is a
 * backdrop.
 */
const MEDIA = [
  used('film', { type: 'url', url: 'gs://kavrix-media/by-path' }),
  used('hashed', { type: 'media-storage', contentHash: 'hash-of-by-hash' }),
  used('local', { type: 'local', contentHash: 'hash-of-unused' }),
  used('behind', { type: 'url', url: urlOf('backdrop') }),
]

/**
 * The last item is not playable, and the tests expect it to be absent from the list.
 */
const LIBRARY = ['by-path', 'by-hash', 'backdrop', 'unused', 'unplayable'].map((name) => ({
  mediaId: name,
  name,
  url: urlOf(name),
  contentHash: `hash-of-${name}`,
  playable: name !== 'unplayable',
}))

/**
 * The list of uploads sits in a mutable object, so endUploads can replace it while the panel is
 * open.
 */
function open(
  listed: readonly IntakeUpload[] = [],
  { opened, blockingCodes }: Pick<TestHostOptions, 'opened' | 'blockingCodes'> = {},
) {
  const uploads = { listed, onChange: () => {} }
  const intake = {
    projectId: 'mine',
    computerFiles: { kind: 'unavailable' } as const,
    // Returns the same array until endUploads replaces it, so a React subscription does not see a
    // change at each read.
    getSnapshot: () => uploads.listed,
    // Keeps the latest listener only, and unsubscribing does nothing; that is enough for one
    // mounted panel.
    subscribe(listener: () => void) {
      uploads.onChange = listener
      return () => {}
    },
    upload: vi.fn(),
    receive: vi.fn(),
    cancel: vi.fn(),
  }
  const clip = { ...video('a', 0, 2), backdrop: { kind: 'media', assetId: 'behind' } } as const
  const editor = createTestHost(project({ main: [clip] }), {
    media: MEDIA,
    opened,
    blockingCodes,
    uploads: intake,
  })
  // One object answers as both the media and the users context. Library items come back for VIDEO
  // alone, so the other tabs start empty, and the events promise never settles, like a
  // subscription that stays open.
  const service = {
    listLibrary: async ({ contentKind }: { contentKind: string }) => ({
      media: contentKind === 'VIDEO' ? LIBRARY : [],
      nextCursor: null,
    }),
    detach: vi.fn(async () => {}),
    createHandoff: async () => ({ handoffId: 'h1', code: 'C0DE', expiresAt: '2999-01-01T00:00Z' }),
    closeHandoff: vi.fn(async () => {}),
    events: vi.fn<(subscription: UserEventsSubscription) => unknown>(() => new Promise(() => {})),
  }
  mountScreen(
    <OverHost of={editor}>{(host) => <MyMediaPanel host={host} onClose={() => {}} />}</OverHost>,
    { getMediaContext: () => service, getUsersContext: () => service } as unknown as Domain,
  )
  // The list is replaced before the listener is told, since the listener reads the snapshot again.
  const endUploads = () => {
    uploads.listed = []
    uploads.onChange()
  }
  return { editor, intake, service, endUploads }
}

const button = (name: string | RegExp) => page.getByRole('button', { name })
const tiles = () =>
  [...document.querySelectorAll<HTMLElement>('[role=tabpanel] button[title]')].map(
    ({ title }) => title,
  )
const chosenTab = () => page.getByRole('tab', { selected: true })

async function remove(name: string): Promise<void> {
  await button(`Delete ${name}`).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Remove' }).click()
}

test('each medium is listed once, and leaves the document only after it left the library', async () => {
  const { editor, service } = open()
  // The items by-path and by-hash are missing because film and hashed already stand for them.
  await expect.poll(tiles).toEqual(['film', 'hashed', 'local', 'unused'])

  // The first detach fails, so the clip must still be on the timeline: the document is not touched
  // before the library has agreed.
  service.detach.mockRejectedValueOnce(new Error('offline'))
  await remove('film')
  await expect.poll(() => editor.failures).toHaveLength(1)
  expect(editor.items()).toHaveLength(1)

  await remove('unused')
  await remove('local')
  await expect.poll(tiles).toEqual(['film', 'hashed'])
  await remove('film')
  await expect.poll(editor.items).toEqual([])
  // Once film has left the document, its library item must not come back as an unused one.
  expect(tiles()).not.toContain('by-path')
  // The call that failed counts too, hence by-path twice. No call is made for local, which has no
  // library item.
  expect(service.detach.mock.calls.flat()).toEqual(
    ['by-path', 'unused', 'by-path'].flatMap((id) => [id, 'test-project']),
  )
})

test('a video shorter than a frame is listed, cannot be placed, and can be removed', async () => {
  const video = { width: 160, height: 90 }
  // A sixtieth of a second is less than one frame of the test project, so placing the video has to
  // fail.
  const flash = { assetId: 'local', video, mediaStartTicks: 0, mediaEndTicks: seconds(1 / 60) }
  const { editor } = open([], {
    opened: new Map([['local', flash as unknown as OpenedMedia]]),
  })
  // The name also matches the button "Delete local", so the first match is taken.
  await button('local').first().click()
  await expect
    .poll(() => editor.failures.map(String))
    .toEqual(['Error: Media local is shorter than a frame'])
  await remove('local')
  await expect.poll(tiles).toEqual(['film', 'hashed', 'unused'])
})

test('whoever removes a medium reads first whether its clips go with it', async () => {
  open()
  for (const [name, isInVideo] of [
    ['film', true],
    ['hashed', false],
  ] as const) {
    await button(`Delete ${name}`).click()
    const question = page.getByRole('alertdialog')
    // The question mentions the timeline for film, which a clip uses, and not for hashed, which
    // none does.
    await expect.poll(() => question.element().textContent.includes('timeline')).toBe(isInVideo)
    await question.getByRole('button', { name: 'Cancel' }).click()
  }
})

test('what an undo would need stays in the document and in the library', async () => {
  const { editor, service } = open()
  // Gives the clip no backdrop, so behind is no longer hidden and shows up in the list, while
  // undoing this step would need it again.
  editor.store.apply((changed) => ({
    project: replaceClip(changed, 'a', video('a', 0, 2)),
    dropped: [],
  }))
  await button('Delete behind').click()
  await expect.element(page.getByText("“behind” can't be removed yet")).toBeVisible()
  expect(page.getByRole('alertdialog').elements()).toEqual([])
  // The refusal is a notice, not a failure, and the library was not asked to detach anything.
  expect([editor.failures, service.detach.mock.calls]).toEqual([[], []])
})

test('the last file picks the tab, and a failed upload is cancelled as an upload', async () => {
  const { intake } = open([
    { id: 'u1', name: 'a.png', kind: 'image', status: 'failed', progress: 4 },
  ])
  // The image comes last, so the Images tab is chosen although the audio file precedes it. Both
  // files go to the intake in one call.
  const files = [
    new File(['a'], 'a.mp3', { type: 'audio/mpeg' }),
    new File(['b'], 'b.png', { type: 'image/png' }),
  ]
  await page.elementLocator(document.querySelector('input[type=file]')!).upload(files)
  await expect.element(chosenTab()).toHaveTextContent('Images')
  expect(intake.upload.mock.calls[0]![0]).toHaveLength(2)
  // The failed image is not shown as a tile, so the Images tab still shows its empty state.
  await expect.element(button('Select a file')).toBeVisible()

  // The button in the failure list asks for confirmation first; the second click cancels the
  // upload by its id.
  await page.getByRole('list', { name: 'Upload failed' }).getByLabelText('Cancel').click()
  await button('Cancel upload').click()
  expect(intake.cancel).toHaveBeenCalledWith('u1')
})

test('a project that can only be viewed says so before anything is recorded or chosen for it', async () => {
  // Small windows have no recorder.
  await page.viewport(1200, 800)
  // The blocking code makes the project view-only. Recording, choosing a file and sending from a
  // phone are then tried in turn.
  const { intake, service } = open([], { blockingCodes: ['shape'] })
  await button('Record').click()
  const file = new File(['a'], 'a.mp3', { type: 'audio/mpeg' })
  await page.elementLocator(document.querySelector('input[type=file]')!).upload(file)
  // The notice may lie over it.
  button('From mobile')
    .element()
    .dispatchEvent(new MouseEvent('click', { bubbles: true }))
  await expect.element(page.getByText("You can't add anything to this project")).toBeVisible()
  expect(page.getByRole('dialog').elements()).toEqual([])
  // No subscription to events shows that the phone link was not even begun.
  expect([intake.upload.mock.calls, service.events.mock.calls]).toEqual([[], []])
})

test('nobody is asked to cancel an upload that has ended', async () => {
  const { endUploads } = open([
    { id: 'u1', name: 'a.mp4', kind: 'video', status: 'uploading', progress: 90 },
  ])
  await button('Delete a.mp4').click()
  await expect.element(button('Cancel upload')).toBeVisible()
  // The upload ends while the question is open, and the question has to go without a click.
  endUploads()
  await expect.element(button('Cancel upload')).not.toBeInTheDocument()
})

test('a film that is being converted shows how far it is', async () => {
  // Below 100 percent, processing still has a measure, so the bar shows 40 and not an indefinite
  // state.
  open([{ id: 'u1', name: 'phone.mov', kind: 'video', status: 'processing', progress: 40 }])
  const bar = page.getByRole('progressbar', { name: 'phone.mov' })
  await expect.element(bar).toHaveAttribute('aria-valuenow', '40')
})

test('what a phone sends arrives while its link is shown, and the link ends with it', async () => {
  const { intake, service } = open()
  await button('From mobile').click()
  await expect
    .element(page.getByText(/:\d+\/m\/upload\?code=C0DE&handoffId=h1&projectId=mine$/))
    .toBeVisible()
  // The handoff id is that of the link on show. The kind GIF reaches the intake as an image, which
  // is why the Images tab is chosen.
  const data = { mediaId: 'm1', handoffId: 'h1', playable: true, contentKind: 'GIF', url: '/m1' }
  // Calls the panel's own event handler directly, as the service would when the phone's file is
  // ready.
  service.events.mock.calls[0]![0].onEvent({ type: 'media.updated', data } as UserEvent)
  await expect.element(chosenTab()).toHaveTextContent('Images')
  expect(intake.receive.mock.calls).toEqual([[{ hash: 'm1', url: '/m1', kind: 'image' }]])

  // Pressing the button again takes the link away, and its handoff is closed exactly once.
  await button('From mobile').click()
  await expect.poll(() => service.closeHandoff.mock.calls).toEqual([['h1']])
})
