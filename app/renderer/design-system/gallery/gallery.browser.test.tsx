import '../styles.css'

import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { GALLERY, Gallery } from './gallery.tsx'

const THEMES = ['light', 'dark'] as const

// A still picture: nothing turns, blinks or fades while it is taken.
const STILL = `*, *::before, *::after {
  animation: none !important;
  transition: none !important;
  caret-color: transparent !important;
}`

for (const theme of THEMES) {
  test.for(GALLERY)(`$name looks as before in the ${theme} theme`, async (galleryPage) => {
    await page.viewport(1120, 800)
    document.documentElement.dataset.theme = theme
    const still = document.head.appendChild(document.createElement('style'))
    still.textContent = STILL
    const container = document.body.appendChild(document.createElement('div'))
    const root = createRoot(container)
    root.render(<Gallery page={galleryPage} />)
    await expect.element(page.getByRole('main')).toBeVisible()
    await document.fonts.ready
    await expect.element(page.getByRole('main')).toMatchScreenshot(`${galleryPage.name}-${theme}`, {
      comparatorOptions: { allowedMismatchedPixelRatio: 0.002 },
    })
    root.unmount()
    container.remove()
    still.remove()
  })
}
