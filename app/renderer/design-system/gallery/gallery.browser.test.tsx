import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { GALLERY, Gallery } from './gallery.tsx'

const THEMES = ['light', 'dark'] as const
const CORNER = { position: { x: 0, y: 0 } }

// A still picture: nothing turns, blinks or fades while it is taken.
const STILL = `*, *::before, *::after {
  animation: none !important;
  transition: none !important;
  caret-color: transparent !important;
}`

function holdStill(): void {
  const style = document.head.appendChild(document.createElement('style'))
  style.textContent = STILL
  onTestFinished(() => style.remove())
}

for (const theme of THEMES) {
  test.for(GALLERY)(`$name looks as before in the ${theme} theme`, async (galleryPage) => {
    const { name, width = 1120, height } = galleryPage
    await page.viewport(width, height)
    document.documentElement.dataset.theme = theme
    holdStill()
    // Focus rings depend on whether a key or the pointer was used last.
    await userEvent.tab()
    mount(<Gallery page={galleryPage} />)
    if (name === 'date-time-picker') await userEvent.click(page.getByRole('button'))
    await document.fonts.ready
    // The pointer may rest where the page before left it.
    await userEvent.hover(document.documentElement, CORNER)
    await expect.element(page.elementLocator(document.body)).toMatchScreenshot(`${name}-${theme}`, {
      comparatorOptions: { allowedMismatchedPixelRatio: 0.002 },
    })
  })
}
