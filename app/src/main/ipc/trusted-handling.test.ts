/*
 * Checks that a handler runs only for the app's own page and only with arguments that fit its
 * schema. A recording handler on one channel shows both what got through and in which form.
 */
import { expect, test } from 'vitest'
import { z } from 'zod'

import { createFakePlatform } from '../testing/fake-platform.ts'
import { createTrustedHandling } from './trusted-handling.ts'

const handlePaths = () => {
  const fake = createFakePlatform()
  const handled: string[] = []
  const handleTrusted = createTrustedHandling(fake.platform.messages)
  handleTrusted('shell:open-web-page', z.tuple([z.string().trim()]), ([path]) => {
    handled.push(path)
    return path.length
  })
  return { ...fake, handled }
}

// The last two come close to the app's origin: one continues the host name, the other lacks the
// slash after it.
test.each(['https://kavrix.example/', 'app://kavrix.example/', 'app://kavrix'])(
  'refuses a request from %s before it looks at the arguments',
  async (url) => {
    const { request, handled } = handlePaths()
    // The arguments are wrong too, so getting this message proves that the sender is checked
    // first.
    const message = 'Refused shell:open-web-page: the sender is not the Kavrix app'
    await expect(request('shell:open-web-page', [1, 2], { url })).rejects.toThrow(message)
    expect(handled).toEqual([])
  },
)

test('refuses a request whose frame is gone', async () => {
  const { handlers, platform } = handlePaths()
  const { contents } = await platform.openWindow({} as never)
  const handler = handlers.get('shell:open-web-page')
  await expect(handler?.({ senderFrame: undefined, contents }, ['/'])).rejects.toThrow('Refused')
})

test('hands over exactly the arguments that the channel takes, as its schema gives them', async () => {
  const { request, handled } = handlePaths()
  // The schema trims " /a " to "/a", so the handler sees two characters.
  await expect(request('shell:open-web-page', [' /a '])).resolves.toBe(2)
  await expect(request('shell:open-web-page', [])).rejects.toThrow()
  await expect(request('shell:open-web-page', ['/a', '/b'])).rejects.toThrow()
  expect(handled).toEqual(['/a'])
})
