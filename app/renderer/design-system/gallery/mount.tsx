/*
 * Renders React content into a fresh container on the test page, with the English `common` texts
 * at hand, and clears it away when the test finishes. `mount` has to be called while a test is
 * running, because `onTestFinished` attaches to the current one.
 */
import '../styles.css'

import { createInstance } from 'i18next'
import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { I18nextProvider, initReactI18next } from 'react-i18next'
import { onTestFinished } from 'vitest'

import common from '../../locales/en/common.json'

const texts = createInstance()
// The promise can be left alone, since the texts are passed in and nothing has to be fetched.
void texts.use(initReactI18next).init({ lng: 'en', resources: { en: { common } } })

export type Mounted = { container: HTMLElement; update: (content: ReactNode) => void }

/** Shows a part of the page until the test is over. */
export function mount(content: ReactNode): Mounted {
  const container = document.body.appendChild(document.createElement('div'))
  const root = createRoot(container)
  // `flushSync` puts the change into the DOM before `update` returns, so a test can query it at
  // once. The root stays the same, so components keep their state between updates.
  const update = (next: ReactNode) =>
    flushSync(() => root.render(<I18nextProvider i18n={texts}>{next}</I18nextProvider>))
  onTestFinished(() => {
    // Unmounting comes first, so that effects are cleaned up while the container is still in the
    // document.
    root.unmount()
    container.remove()
  })
  update(content)
  return { container, update }
}
