import { videoFixture } from '@kavrix/desktop-media/testing'
import type { Conversation } from '@kavrix/service-records'
import type { Request } from 'playwright-core'
import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'

const DROP_CHOSEN = `{
  const dataTransfer = new DataTransfer()
  for (const file of document.getElementById('chosen').files) dataTransfer.items.add(file)
  document.body.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }))
}`

test('a video and a sentence become a clip, through a cut answer and a double click, for one charge', async () => {
  const video = await videoFixture({ width: 320, height: 180, seconds: 4 })
  await using kavrix = await openKavrix()
  const { page } = kavrix
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await kavrix.signIn('kim@kavrix.test')
  const starts: Request[] = []
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().endsWith('/start')) starts.push(request)
  })

  await kavrix.control('next-turn', { cutAfterEvents: 6 })
  await page
    .getByRole('textbox', { name: 'What you want to do with your video' })
    .fill('Find the best clips in here')
  await kavrix.chooseFiles([video])
  await page.evaluate(DROP_CHOSEN)
  await button('Remove the video').waitFor()
  await button('Send').click()

  await page.getByText('How many would you like?').waitFor()
  await button('Another number').click()
  await page.getByRole('textbox', { name: 'How many do you want?' }).fill('1')
  await button('Done').click()
  await page.getByText(/^Ready in/).waitFor()
  await button('Start').dblclick()
  const clip = page.getByRole('region', { name: 'Your videos' }).getByRole('link')
  await clip.waitFor({ timeout: 120_000 })

  const [start] = starts
  const { authorization = '' } = await start!.allHeaders()
  const read = (url: string): Promise<unknown> =>
    page.evaluate(
      async (asked) =>
        (await fetch(asked.url, { headers: { authorization: asked.authorization } })).json(),
      { url, authorization },
    )
  const { messages = [] } = (await read(start!.url().replace(/\/messages\/.*/, ''))) as Conversation
  expect(messages.map(({ role, parts }) => `${role} ${parts.at(-1)!.type}`)).toEqual([
    'USER media',
    'USER text',
    'ASSISTANT choices',
    'USER text',
    'ASSISTANT brief',
    'ASSISTANT run',
    'ASSISTANT projects',
  ])
  expect(starts).toHaveLength(1)
  expect(await read(start!.url().replace(/assistant\/.*/, 'credits'))).toMatchObject({
    balance: 590,
    held: 0,
  })

  await clip.click()
  await page.waitForURL(/\/collection\/[\w-]+\?clip=/)

  await page.getByText('Chat', { exact: true }).first().click()
  await page.getByRole('textbox', { name: 'Chat' }).fill('Call it "Take two"')
  await button('Send').click()
  await page.getByText(/^Changes to: «/).waitFor()
  await button('Yes, go ahead').click()
  await page.getByText('The new version is ready.').waitFor()
  // The picture from the service still has the first headline.
  const results = page.getByRole('region', { name: 'Your videos' })
  await results.last().locator('img[src^="blob:"]').waitFor({ timeout: 120_000 })
  expect(kavrix.complaints).toEqual([])
})
