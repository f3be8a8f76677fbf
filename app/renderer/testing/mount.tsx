import '../design-system/styles.css'

import { MotionGlobalConfig } from 'motion/react'
import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { I18nextProvider } from 'react-i18next'
import { onTestFinished } from 'vitest'

import { ensureLocaleResources, type Catalog, getI18n } from '../foundation/locale/index.ts'

const ENGLISH = import.meta.glob<Catalog>('../locales/en/*.json', {
  eager: true,
  import: 'default',
})

for (const [path, catalog] of Object.entries(ENGLISH)) {
  ensureLocaleResources(getI18n(), 'en', { [path.replace(/^.*\/|\.json$/g, '')]: catalog })
}

// No place is measured and nothing is clicked while it is still on its way.
MotionGlobalConfig.skipAnimations = true

export type Mounted = { container: HTMLElement; update: (content: ReactNode) => void }

/** Shows a part of the page, styled and in English, until the test is over. */
export function mount(content: ReactNode): Mounted {
  const container = document.body.appendChild(document.createElement('div'))
  const root = createRoot(container)
  const update = (next: ReactNode) =>
    flushSync(() => root.render(<I18nextProvider i18n={getI18n()}>{next}</I18nextProvider>))
  onTestFinished(() => {
    root.unmount()
    container.remove()
  })
  update(content)
  return { container, update }
}
