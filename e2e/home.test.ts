/*
 * Exercises the composer on the home page in a running application: an upload that resumes after a
 * kill, a sentence and videos that survive one, and links that turn into videos. Files are chosen
 * first and then handed to the page as a drop event. The strings and one of the functions run
 * inside the page, while the tests watch its requests and read what the service has stored. A
 * restart brings a new page, so listeners have to be attached again and locators made anew.
 */
import type { DesktopBridge } from '@kavrix/desktop-bridge'
import { standInYtDlp, startYtDlpReleaseHost, videoFixture } from '@kavrix/desktop-media/testing'
import type { Conversation } from '@kavrix/service-records'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'

import { type OpenKavrix, openKavrix } from './open-kavrix.ts'
import { readerOf } from './service-reader.ts'

// What these functions name exists in the page, where they run.
declare const kavrixDesktop: DesktopBridge
declare const document: { getElementById(id: string): { files: Iterable<never> } }

const CUT_AT = 5000

/**
 * Builds the drop from files that the page already holds in an input. The event bubbles, so that
 * listeners further up than the body get it too.
 */
const DROP_CHOSEN = `{
  const dataTransfer = new DataTransfer()
  for (const file of document.getElementById('chosen').files) dataTransfer.items.add(file)
  document.body.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }))
}`

/**
 * Listens in the capture phase, ahead of the page's ordinary `beforeunload` listeners, so that no
 * question from them holds up leaving.
 */
const NEVER_ASK_TO_STAY = `addEventListener('beforeunload', (event) => event.stopImmediatePropagation(), true)`

const KEPT_MESSAGES = `new Promise((resolve) => {
  indexedDB.open('kavrix-unsent-messages').onsuccess = ({ target }) => {
    const records = target.result.transaction('by-user').objectStore('by-user')
    records.getAll().onsuccess = ({ target }) => resolve(target.result)
  }
})`

/**
 * The style that moves the form is there only for a while, so the flag stays true once a change
 * has shown it.
 */
const WATCH_GLIDE = `new MutationObserver((changes) => {
  window.hasGlided ||= changes.some(({ target }) => target.matches('form[style*=translate]'))
}).observe(document.body, { subtree: true, attributeFilter: ['style'] })`

/**
 * Playwright sends the source of this function to the page, so it can use no import or constant of
 * this module and gets the address as an argument. It compares bytes by SHA-256: first those the
 * upload is made from, which is a copy if the application made one and else the file itself, then
 * those in the storage.
 */
async function digestsOfCopyAnd(storedUrl: string): Promise<string[]> {
  const [media] = await kavrixDesktop.media.register([...document.getElementById('chosen').files])
  const source = await kavrixDesktop.media.uploadSource(media!.hash)
  const digestOf = async (url: string) =>
    new Uint8Array(
      await crypto.subtle.digest('SHA-256', await (await fetch(url)).arrayBuffer()),
    ).join()
  return Promise.all(
    [source.kind === 'copy' ? source.copy.url : media!.url, storedUrl].map(digestOf),
  )
}

async function dropAndSend(kavrix: OpenKavrix, video: string): Promise<void> {
  const { page } = kavrix
  await page
    .getByRole('textbox', { name: 'What you want to do with your video' })
    .fill('Three clips, please')
  await kavrix.chooseFiles([video])
  await page.evaluate(DROP_CHOSEN)
  await page.getByRole('button', { name: 'Remove the video' }).waitFor()
  // The second click comes before the page has moved on; it must not start a second conversation.
  await page.getByRole('button', { name: 'Send' }).dblclick()
  await page.waitForURL('**/assistant/*')
}

/** The chat has led to no edit, so leaving it asks first; so would quitting, also for uploads that go on. */
async function leaveChat(page: Page): Promise<void> {
  await page.evaluate(NEVER_ASK_TO_STAY)
  await page.getByRole('link', { name: 'Home', exact: true }).click()
  await page
    .getByRole('dialog', { name: 'Leave this chat?' })
    .getByRole('button', { name: 'Leave anyway' })
    .click()
  await page.getByRole('heading', { name: /What are we making today/ }).waitFor()
}

test('an upload that is cut and then killed with the application goes on where the storage stands', async () => {
  const video = await videoFixture({ width: 640, height: 360, seconds: 4 })
  await using kavrix = await openKavrix()
  await kavrix.signIn('alex@kavrix.test')
  // The browser writes a new session to disk only after a while, or when it quits.
  await kavrix.restart()
  const writes: { path: string; range: string | undefined }[] = []
  // A listener belongs to one page, so this is called again after the kill. Both pages write to
  // the same list.
  const watchWrites = () =>
    kavrix.page.on('request', (request) => {
      if (request.method() !== 'GET')
        writes.push({
          path: new URL(request.url()).pathname,
          range: request.headers()['content-range'],
        })
    })
  const chunks = () => writes.filter(({ range }) => range)

  watchWrites()
  // The first interruption cuts a chunk after 5000 bytes. The second holds a PUT for ten minutes,
  // far longer than the test waits, so that the upload is still unfinished when the application is
  // killed.
  await kavrix.control('interruptions', { method: 'PUT', cutAfterBytes: CUT_AT })
  await kavrix.control('interruptions', { method: 'PUT', delayMs: 600_000 })
  await dropAndSend(kavrix, video)
  await kavrix.page.getByTestId('assistant-text').first().waitFor()
  // More than one write with a `content-range` shows that the page has tried again after the cut.
  await expect.poll(() => chunks().length).toBeGreaterThan(1)
  expect(writes.filter(({ path }) => path.endsWith('/conversations'))).toHaveLength(1)
  // Kept before the list is emptied, to compare its path with that of the resumed upload.
  const [first] = chunks()

  const page = await kavrix.killAndRestart()
  // Both arrays are emptied in place, since others hold on to them. The complaints so far belong
  // to the interruptions and the kill.
  writes.length = 0
  kavrix.complaints.length = 0
  watchWrites()
  // Set up before the video is dropped, because the upload may complete while `dropAndSend` is
  // still busy. A timeout of 0 means no limit.
  const completion = page.waitForResponse(
    (response) =>
      response.request().method() === 'POST' && response.url().endsWith('/upload-completed'),
    { timeout: 0 },
  )
  await dropAndSend(kavrix, video)
  const media = (await (await completion).json()) as { mediaId: string; playback: { url: string } }

  expect(chunks().find(({ range }) => !range!.includes('*'))).toEqual({
    path: first!.path,
    range: expect.stringContaining(`bytes ${CUT_AT}-`),
  })
  expect(first!.path).toContain(media.mediaId)
  const [copy, stored] = await page.evaluate(digestsOfCopyAnd, media.playback.url)
  expect(stored).toBe(copy)

  await page.getByTestId('assistant-text').first().waitFor()
  await leaveChat(page)
  expect(kavrix.complaints).toEqual([])
})

test('a killed application gives back the sentence and its videos, sent or not, and they arrive as they were dropped', async () => {
  // The lengths differ, so that the order of the videos can be told from their durations at the
  // end.
  const videos = await Promise.all(
    [4, 2, 3].map((seconds) => videoFixture({ width: 640, height: 360, seconds })),
  )
  await using kavrix = await openKavrix()
  await kavrix.signIn('alex@kavrix.test')
  // The browser writes a new session to disk only after a while, or when it quits.
  await kavrix.restart()
  // A function and not a constant, because `kavrix.page` is another page after a restart.
  const sentence = () =>
    kavrix.page.getByRole('textbox', { name: 'What you want to do with your video' })
  const readyVideos = () => kavrix.page.getByText(/^\ds · /)
  const expectAllBack = async () => {
    // Waiting for the third video gives the page time to restore them; the count then rules out a
    // fourth.
    await readyVideos().nth(2).waitFor()
    expect([await sentence().inputValue(), await readyVideos().count()]).toEqual([
      'Three clips, please',
      3,
    ])
  }
  await sentence().fill('Three clips, please')
  await kavrix.chooseFiles(videos)
  await kavrix.page.evaluate(DROP_CHOSEN)
  await readyVideos().nth(2).waitFor()
  // Leaving the page and coming back within the application has to keep the draft too, before a
  // kill puts it to the test.
  await kavrix.page.getByRole('link', { name: 'Calendar', exact: true }).click()
  await kavrix.page.waitForURL('**/calendar*')
  await kavrix.page.getByRole('link', { name: 'Home', exact: true }).click()
  await expectAllBack()

  await kavrix.killAndRestart()
  await expectAllBack()

  const registrations: string[] = []
  kavrix.page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().endsWith('/media/uploads'))
      registrations.push(request.url())
  })
  const uploads = { method: 'POST', path: 'media/uploads' }
  await kavrix.control('interruptions', { ...uploads, delayMs: 600_000 })
  await kavrix.page.getByRole('button', { name: 'Send' }).click()
  // The kill is to strike while sending is under way: all three registrations have gone out by
  // then, and one is being held up.
  await expect.poll(() => registrations.length).toBe(videos.length)
  const page = await kavrix.killAndRestart()
  const read = await readerOf(page)
  await expectAllBack()
  await page.getByRole('button', { name: 'Send' }).click()
  await page.getByTestId('assistant-text').first().waitFor()
  // The user's record stays, but it is empty once the message has been sent.
  await expect.poll(() => page.evaluate(KEPT_MESSAGES)).toEqual([{}])
  const { messages = [], media } = await read<Conversation>(
    `assistant/conversations/${page.url().split('/').at(-1)}`,
  )
  const sent = messages.flatMap(({ role, parts }) => (role === 'USER' ? parts : []))
  // The durations are in milliseconds and need not be whole seconds.
  const secondsOf = (mediaId: string) => Math.round(media![mediaId]!.durationMs! / 1000)
  // One part carries the three videos in the order in which they were dropped, and the text
  // follows it.
  expect(
    sent.map((part) => (part.type === 'media' ? part.mediaIds.map(secondsOf) : part.type)),
  ).toEqual([[4, 2, 3], 'text'])
  await leaveChat(page)
})

test('links in a sentence become videos, and the composer glides into the conversation that gets them', async () => {
  const program = standInYtDlp({ mediaPath: await videoFixture(), title: 'The harbour at five' })
  const host = await startYtDlpReleaseHost({ tag: '2026.12.01', program })
  onTestFinished(() => host.close())
  await using kavrix = await openKavrix({ codeHostUrl: host.url })
  await kavrix.signIn('alex@kavrix.test')
  const { page } = kavrix
  await page.addInitScript(NEVER_ASK_TO_STAY)
  const read = await readerOf(page)

  const box = page.getByRole('textbox', { name: 'What you want to do with your video' })
  await box.fill('Mix https://www.twitch.tv/videos/2400000011 with https://youtu.be/harbour0500')
  // Both links have to be resolved before the sentence is read: the first shows its picture, and
  // the second remove button stands for the other.
  await page.getByRole('group', { name: 'The harbour at five' }).locator('img').waitFor()
  await page.getByRole('button', { name: 'Remove the video' }).nth(1).waitFor()
  // The first link leaves "this video" in its place, the second leaves nothing.
  expect(await box.inputValue()).toBe('Mix this video with')

  // The observer has to be in place before the click, or the movement could be over unseen.
  await page.evaluate(WATCH_GLIDE)
  await page.getByRole('button', { name: 'Send' }).click()
  await page.getByTestId('assistant-text').first().waitFor()
  expect(await page.evaluate('window.hasGlided')).toBe(true)
  const { messages = [] } = await read<Conversation>(
    `assistant/conversations/${page.url().split('/').at(-1)}`,
  )
  // Here each video is a message of its own, so the first part of each message is enough to show
  // their order.
  const sent = messages.filter(({ role }) => role === 'USER').map(({ parts }) => parts[0]!.type)
  expect(sent).toEqual(['media', 'media', 'text'])
  expect(kavrix.complaints).toEqual([])
})
