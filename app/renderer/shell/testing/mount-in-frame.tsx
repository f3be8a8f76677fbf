/*
 * Mounts a piece of the shell in a real DOM container with the providers it expects: texts,
 * queries, domain, tooltips and a router. The translation instance is shared by all mounts, while
 * the router, query client and container are made anew for each, so no cached answer passes from
 * one test to the next.
 */
import '../../design-system/styles.css'

import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { createInstance } from 'i18next'
import type { ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { I18nextProvider, initReactI18next } from 'react-i18next'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { onTestFinished } from 'vitest'

import { Toaster, TooltipProvider } from '../../design-system/index.ts'
import { type Domain, DomainProvider } from '../../foundation/api/index.ts'
import common from '../../locales/en/common.json'
import home from '../../locales/en/home.json'
import layout from '../../locales/en/layout.json'
import shared from '../../locales/en/shared.json'
import workspace from '../../locales/en/workspace.json'

const texts = createInstance()
// The English texts are passed in directly, so nothing has to be fetched.
void texts.use(initReactI18next).init({
  lng: 'en',
  resources: { en: { common, home, layout, shared, workspace } },
})

/** Shows a part of the signed-in frame on every path, until the test is over. */
export function mountInFrame(content: ReactNode, domain: Domain) {
  const router = createMemoryRouter([{ path: '*', element: content }])
  const container = document.body.appendChild(document.createElement('div'))
  const root = createRoot(container)
  // Without retries a refused request shows its error state at once.
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } })
  root.render(
    <I18nextProvider i18n={texts}>
      <QueryClientProvider client={client}>
        <DomainProvider domain={domain}>
          <TooltipProvider>
            <Toaster />
            <RouterProvider router={router} />
          </TooltipProvider>
        </DomainProvider>
      </QueryClientProvider>
    </I18nextProvider>,
  )
  // React has to let go of its tree before the container leaves the document, so that effects
  // clean up while their elements are still attached.
  onTestFinished(() => {
    root.unmount()
    container.remove()
  })
  return { router, container }
}
