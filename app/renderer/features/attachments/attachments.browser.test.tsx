import type {
  DesktopLinkDownloadOutcome,
  DesktopLinkDownloadRequest,
  DesktopMediaFile,
  DesktopUploadSource,
} from '@kavrix/desktop-bridge'
import { StrictMode, useEffect, useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import { Toaster } from '../../design-system/index.ts'
import type { OutgoingMessage } from '../../foundation/api/index.ts'
import { type DesktopApp, DesktopAppContext } from '../../foundation/desktop-app/index.ts'
import { fixtures } from '../../testing/media-fixtures.ts'
import { mount } from '../../testing/mount.tsx'
import {
  type AttachmentOutbox,
  LocalAttachmentList,
  type SharedAttachments,
  SharedAttachmentsProvider,
  useSharedAttachments,
} from './index.ts'

const LINK = 'https://youtu.be/abcDEF123_-'
const chip = (name: string) => page.getByRole('group', { name, exact: true })
const files = (...names: string[]) => names.map((name) => new File([], name))

/** The provider over a desktop host whose copies and downloads end when the test says so. */
async function mountAttachments() {
  const url = new URL(
    await fixtures.videoFixture({ width: 160, height: 90, seconds: 2 }),
    location.href,
  ).href
  const sizeBytes = (await (await fetch(url)).blob()).size
  const mediaOf = (hash: string): DesktopMediaFile => ({
    hash,
    url,
    sizeBytes,
    name: 'stored.mp4',
    path: '',
    mimeType: 'video/mp4',
    kind: 'video',
  })
  const copies = new Map<string, PromiseWithResolvers<DesktopUploadSource>>()
  const downloads: (DesktopLinkDownloadRequest &
    PromiseWithResolvers<DesktopLinkDownloadOutcome>)[] = []
  const media = {
    mark: async (given: File[]) => given.map(({ name }) => name),
    registerMarked: async ([mark]: string[]) => {
      if (mark === 'converting.mov') await new Promise(() => {})
      return mark === 'broken.mp4' ? [] : [mediaOf(mark!)]
    },
    onProcessing: () => () => {},
    uploadSource: (hash: string) => copies.set(hash, Promise.withResolvers()).get(hash)!.promise,
    stopWaiting: vi.fn(async (_mark: string) => {}),
    cancelUploadSource: vi.fn(async () => {}),
  }
  const youtube = {
    download: (request: DesktopLinkDownloadRequest) =>
      downloads[downloads.push({ ...request, ...Promise.withResolvers() }) - 1]!.promise,
    onProgress: () => () => {},
    pickCookiesFile: async () => '/cookies.txt',
    cancel: vi.fn(async () => {}),
  }
  const desktopApp = { isDesktopApp: true, media, youtube } as unknown as DesktopApp
  const batches: unknown[] = []
  const uploading: string[] = []
  const seen = { uploading } as {
    shared: SharedAttachments
    queued: AttachmentOutbox['queuedMessages']
    uploading: string[]
  }

  function Chips({ queued }: Pick<typeof seen, 'queued'>) {
    const shared = useSharedAttachments()!
    useEffect(() => void Object.assign(seen, { shared, queued }))
    return <LocalAttachmentList attachments={shared.local.attachments} local={shared.local} />
  }
  function Host() {
    const [queuedMessages, setQueued] = useState(new Map<string, OutgoingMessage>())
    const outbox: AttachmentOutbox = {
      queuedMessages,
      holdText: (id, text) =>
        setQueued((earlier) => {
          const parts = [...(earlier.get(id)?.parts ?? []), { type: 'text' as const, text }]
          return new Map([[id, { clientMessageId: '', parts, reply: true }]])
        }),
      takeHeldText: () => '',
      enqueue: (given) =>
        given.map((file) => {
          uploading.push(file.name)
          return {
            id: file.name,
            file,
            contentHash: null,
            mediaId: null,
            state: { status: 'registering' },
          }
        }),
      cancel: () => {},
      addBatch: (conversationId, uploads, { shouldReply }) =>
        batches.push([conversationId, uploads.map(({ id }) => id), shouldReply]),
    }
    return (
      <SharedAttachmentsProvider outbox={outbox}>
        <Chips queued={queuedMessages} />
      </SharedAttachmentsProvider>
    )
  }
  mount(
    <StrictMode>
      <DesktopAppContext value={desktopApp}>
        <Toaster duration={Infinity} />
        <Host />
      </DesktopAppContext>
    </StrictMode>,
  )

  async function endCopy(
    hash: string,
    source: DesktopUploadSource = { kind: 'original', file: mediaOf(hash) },
  ) {
    await expect.poll(() => copies.has(hash)).toBe(true)
    copies.get(hash)!.resolve(source)
    copies.delete(hash)
  }
  return { seen, batches, media, youtube, downloads, mediaOf, endCopy }
}

test('videos sent together become one batch, a failed one follows on its retry, and texts are held', async () => {
  const { seen, batches, endCopy } = await mountAttachments()
  seen.shared.local.attachFiles(files('one.final.mov', 'two.mts', 'three.mp4', 'broken.mp4'))
  await expect
    .element(chip('broken.mp4').getByText("We couldn't get this video ready.", { exact: false }))
    .toBeVisible()
  await endCopy('one.final.mov')
  await expect.element(chip('one.final.mov').getByText('2s · ', { exact: false })).toBeVisible()
  seen.shared.claimUnclaimed('chat')
  seen.shared.holdText('chat', 'clips')
  await expect.poll(() => seen.uploading).toEqual(['one.final.mp4'])
  seen.shared.holdText('chat', 'short ones')
  await endCopy('two.mts')
  await expect.poll(() => seen.uploading).toEqual(['one.final.mp4', 'two.mp4'])
  await expect.element(chip('one.final.mov')).toBeVisible()
  expect([batches, seen.shared.isSendingTo('chat')]).toEqual([[], true])
  expect(window.dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(false)

  await endCopy('three.mp4', { kind: 'failed', failure: { code: 'transcode-failed', message: '' } })
  await expect.poll(() => seen.shared.isSendingTo('chat')).toBe(false)
  expect(batches).toEqual([['chat', ['one.final.mp4', 'two.mp4'], false]])
  await expect.element(chip('one.final.mov')).not.toBeInTheDocument()
  expect(seen.queued.get('chat')?.parts).toMatchObject([{ text: 'clips' }, { text: 'short ones' }])

  await chip('three.mp4').getByRole('button', { name: 'Try again' }).click()
  await endCopy('three.mp4')
  await expect.poll(() => batches[1]).toEqual(['chat', ['three.mp4'], false])
})

test('videos arrive in the order in which they were dropped, and their text waits for one of them', async () => {
  const { seen, batches, endCopy } = await mountAttachments()
  seen.shared.local.attachFiles(files('first.mp4', 'second.mp4'))
  seen.shared.claimUnclaimed('chat')
  await endCopy('second.mp4')
  await expect.poll(() => seen.uploading).toEqual(['second.mp4'])
  await endCopy('first.mp4')
  await expect.poll(() => batches).toEqual([['chat', ['first.mp4', 'second.mp4'], true]])

  seen.shared.local.attachFiles(files('third.mp4'))
  seen.shared.claimUnclaimed('chat')
  await endCopy('third.mp4', { kind: 'failed', failure: { code: 'transcode-failed', message: '' } })
  await expect.element(chip('third.mp4').getByRole('button', { name: 'Try again' })).toBeVisible()
  expect(seen.shared.isSendingTo('chat')).toBe(true)
  await chip('third.mp4').getByRole('button', { name: 'Remove the video' }).click()
  await expect.poll(() => seen.shared.isSendingTo('chat')).toBe(false)
})

test('a sent video that cannot be read is read again when the person asks for it', async () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue()
  onTestFinished(() => logged.mockRestore())
  const reads = () =>
    logged.mock.calls.filter(([text]) => text === 'A local video could not be read to upload it')
  const { seen, mediaOf, endCopy } = await mountAttachments()
  seen.shared.local.attachFiles(files('one.mp4'))
  seen.shared.claimUnclaimed('chat')
  const gone = { ...mediaOf('one.mp4'), url: 'blob:gone' }
  await endCopy('one.mp4', { kind: 'original', file: gone })
  await expect.poll(reads).toHaveLength(1)

  const notice = page.getByRole('listitem')
  const nextRead = Promise.withResolvers<Response>()
  const fetched = vi.spyOn(window, 'fetch').mockReturnValueOnce(nextRead.promise)
  onTestFinished(() => fetched.mockRestore())
  const isLeaving = new Promise<void>((resolve) => {
    const watch = () => document.querySelector('li[data-removed=true]') && resolve()
    new MutationObserver(watch).observe(document.body, { attributes: true, subtree: true })
  })
  await notice.getByRole('button', { name: 'Try again' }).click()
  await isLeaving
  nextRead.reject(new Error('Still gone'))
  await expect.poll(reads).toHaveLength(2)
  await expect.poll(() => document.querySelector('li[data-removed=true]')).toBeNull()
  await expect.element(notice).toBeVisible()

  await chip('one.mp4').getByRole('button', { name: 'Remove the video' }).click()
  await expect.element(notice).not.toBeInTheDocument()
})

test('a copy that two attachments share is cancelled with the last of them', async () => {
  const { seen, media } = await mountAttachments()
  seen.shared.local.attachFiles(files('same.mp4', 'same.mp4'))
  await expect
    .poll(() => seen.shared.unclaimed.map(({ status }) => status.kind))
    .toEqual(['ready', 'ready'])
  const remove = page.getByRole('button', { name: 'Remove the video' }).first()
  await remove.click()
  expect(media.cancelUploadSource).not.toHaveBeenCalled()
  await remove.click()
  expect(media.cancelUploadSource).toHaveBeenCalledOnce()
})

test('a page asks before it goes while nothing leads back to a file, and tells of one that was lost so', async () => {
  const { seen, media } = await mountAttachments()
  const mayLeave = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  const marking = Promise.withResolvers<string[]>()
  media.mark = () => marking.promise
  seen.shared.local.attachFiles(files('converting.mov'))
  await expect.poll(mayLeave).toBe(false)
  marking.resolve(['converting.mov'])
  await expect.poll(mayLeave).toBe(true)

  seen.shared.local.restore([{ source: 'file', title: 'boat.mp4', link: null, hash: null }])
  await expect.element(chip('boat.mp4').getByText(/^Kavrix closed before/)).toBeVisible()
})

test('a file that is not taken says why, also after a restart', async () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue()
  onTestFinished(() => logged.mockRestore())
  const reasons: Record<string, [reason: string, text: RegExp]> = {
    'cut-off.mp4': ['ffprobe exited with 1: Invalid data found when processing', /damaged/],
    'huge.mov': ['Invalid data found\nav_write(): No space left on device', /^Your disk is full/],
    'moved.mp4': ["ENOENT: no such file or directory, stat '/moved.mp4'", /^We can't find/],
    'odd.mp4': ['ffprobe was killed', /^We couldn't get this video ready/],
  }
  const { seen, media } = await mountAttachments()
  media.registerMarked = async ([mark]) => {
    throw new Error(reasons[mark!]![0])
  }
  const names = Object.keys(reasons)
  const shown = () =>
    Promise.all(
      names.map((name) => expect.element(chip(name).getByText(reasons[name]![1])).toBeVisible()),
    )
  seen.shared.local.attachFiles(files(...names))
  await shown()
  for (const attachment of seen.shared.unclaimed) seen.shared.local.remove(attachment)
  await expect.element(chip('odd.mp4')).not.toBeInTheDocument()
  seen.shared.local.restore(
    names.map((name) => ({ source: 'file', title: name, link: null, mark: name, hash: null })),
  )
  await shown()
})

test('others need not wait for a video that is removed while it converts', async () => {
  const { seen, media } = await mountAttachments()
  seen.shared.local.attachFiles(files('converting.mov'))
  await expect.poll(() => seen.shared.unclaimed[0]?.mark).toBe('converting.mov')
  await page.getByRole('button', { name: 'Remove the video' }).click()
  expect(media.stopWaiting.mock.calls).toEqual([['converting.mov']])
})

test('a YouTube link downloads once, asks for cookies and is sent under its title', async () => {
  const { seen, batches, downloads, mediaOf, endCopy } = await mountAttachments()
  seen.shared.setCurrentConversation('chat')
  const taken = seen.shared.local.takeVideoLinks(`cut ${LINK} ${LINK} https://twitch.tv/videos/1`)
  expect(taken).toMatchObject({ rest: 'cut', serverLinks: [{ source: 'twitch' }] })
  expect(seen.shared.local.downloadLink('youtube', LINK, null)).toBeNull()
  expect(downloads).toHaveLength(1)

  downloads[0]!.resolve({
    kind: 'failed',
    jobId: '',
    failure: { code: 'private-video', message: '' },
  })
  await chip('YouTube video').getByRole('button', { name: 'Choose cookies file' }).click()
  await expect.poll(() => downloads[1]?.cookiesFile).toBe('/cookies.txt')
  downloads[1]!.resolve({
    kind: 'downloaded',
    jobId: '',
    media: mediaOf('link'),
    info: { id: '', title: ' Interview, vol. 2 ' },
  })
  await endCopy('link')
  await expect.element(chip('Interview, vol. 2').getByText('KB', { exact: false })).toBeVisible()
  expect(batches).toEqual([])
  seen.shared.sendStaged('chat', '')
  await expect.poll(() => batches).toEqual([['chat', ['Interview, vol. 2.mp4'], true]])
})
