/*
 * Checks in a real browser that a language chosen in the address wins even when it cannot be
 * stored.
 */
import { expect, onTestFinished, test } from 'vitest'

import { preferredDesktopLocale } from './index.ts'

function fillStorage(): void {
  onTestFinished(() => localStorage.clear())
  // Halving down to one character leaves no gap in which the choice would still fit.
  let size = 2 ** 23
  for (let key = 0; size >= 1; key += 1) {
    try {
      localStorage.setItem(`filler-${key}`, 'x'.repeat(size))
    } catch {
      size /= 2
    }
  }
}

test('the page starts in the language that was chosen, though a full storage does not take it', () => {
  Object.assign(window, { kavrixDesktop: {} })
  const address = new URL(location.href)
  address.searchParams.set('language', 'fr')
  history.replaceState(history.state, '', address)
  fillStorage()
  expect(preferredDesktopLocale()).toBe('fr')
})
