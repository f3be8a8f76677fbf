import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { createMemoryRouter, RouterProvider } from 'react-router'

import { Toaster, TooltipProvider } from '../design-system/index.ts'
import { type Domain, DomainProvider } from '../foundation/api/index.ts'
import { mount } from './mount.tsx'

export type ScreenPlace = {
  /** The route's pattern, for a screen that reads its parameters. */
  path?: string
  address?: string
}

/** Shows a screen over a service and a router until the test is over. Its toasts never leave. */
export function mountScreen(
  content: ReactNode,
  domain: Domain,
  { path = '*', address = '/' }: ScreenPlace = {},
) {
  const elsewhere = path === '*' ? [] : [{ path: '*', element: null }]
  const router = createMemoryRouter([{ path, element: content }, ...elsewhere], {
    initialEntries: [address],
  })
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } })
  const { container } = mount(
    <QueryClientProvider client={client}>
      <DomainProvider domain={domain}>
        <TooltipProvider>
          <Toaster duration={Infinity} />
          <RouterProvider router={router} />
        </TooltipProvider>
      </DomainProvider>
    </QueryClientProvider>,
  )
  return { router, container, client }
}
