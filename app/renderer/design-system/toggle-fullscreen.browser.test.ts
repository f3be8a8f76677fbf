/*
 * Checks toggleFullscreen with elements whose requestFullscreen is a mock, so the window never
 * really changes: first the order in which elements are tried, then the listener that holds Escape
 * back.
 */
import { expect, test, vi } from 'vitest'

import { toggleFullscreen } from './toggle-fullscreen.ts'

const elementThat = (requestFullscreen: () => Promise<void>) =>
  Object.assign(document.createElement('div'), { requestFullscreen: vi.fn(requestFullscreen) })

test('full screen goes to the next element when one is refused, and no refusal is left unhandled', async () => {
  const refused = elementThat(() => Promise.reject(new TypeError('Permissions check failed')))
  const allowed = elementThat(() => Promise.resolve())
  const spare = elementThat(() => Promise.resolve())
  // Null is skipped, the refusal is caught, and the loop ends at the first success.
  await toggleFullscreen(null, refused, allowed, spare)
  expect(allowed.requestFullscreen).toHaveBeenCalledOnce()
  expect(spare.requestFullscreen).not.toHaveBeenCalled()
  await expect(toggleFullscreen(refused)).resolves.toBeUndefined()
})

test('the Escape that ends full screen reaches nothing on the page, the next one does', async () => {
  const player = document.body.appendChild(elementThat(() => Promise.resolve()))
  await toggleFullscreen(player)
  const heard = vi.fn()
  document.addEventListener('keydown', heard)
  const fullscreenElement = vi.spyOn(document, 'fullscreenElement', 'get')
  const press = (key: string) =>
    player.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))

  // The mocked getter plays the part of a real full screen, which keepEscapeFromPage looks up at
  // each Escape.
  fullscreenElement.mockReturnValue(player)
  press('Escape')
  expect(heard).not.toHaveBeenCalled()
  press('f')
  fullscreenElement.mockReturnValue(null)
  press('Escape')
  // The first Escape was stopped at the window in the capture phase, before it came to document.
  expect(heard.mock.calls.map(([{ key }]) => key)).toEqual(['f', 'Escape'])

  fullscreenElement.mockRestore()
  document.removeEventListener('keydown', heard)
  player.remove()
})
