import { expect, test, vi } from 'vitest'

import { toggleFullscreen } from './toggle-fullscreen.ts'

const elementThat = (requestFullscreen: () => Promise<void>) =>
  Object.assign(document.createElement('div'), { requestFullscreen: vi.fn(requestFullscreen) })

test('full screen goes to the next element when one is refused, and no refusal is left unhandled', async () => {
  const refused = elementThat(() => Promise.reject(new TypeError('Permissions check failed')))
  const allowed = elementThat(() => Promise.resolve())
  const spare = elementThat(() => Promise.resolve())
  await toggleFullscreen(null, refused, allowed, spare)
  expect(allowed.requestFullscreen).toHaveBeenCalledOnce()
  expect(spare.requestFullscreen).not.toHaveBeenCalled()
  await expect(toggleFullscreen(refused)).resolves.toBeUndefined()
})
