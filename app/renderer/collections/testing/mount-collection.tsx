import { NuqsTestingAdapter } from 'nuqs/adapters/testing'
import type { ReactNode } from 'react'
import { toast } from 'sonner'
import { onTestFinished } from 'vitest'

import type { Domain, Session, User } from '../../foundation/api/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { ExportJobsProvider } from '../../publishing/jobs/index.ts'
import { WorkspacePanelsProvider } from '../../shell/panels/index.ts'
import { SidebarPeekStateProvider, SidebarProvider } from '../../shell/sidebar-state/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'

/** Lets the toasts go, as their time running out does. */
export function dismissToasts(): void {
  for (const { id } of toast.getToasts()) toast.dismiss(id)
}

/** Shows a part of a collection's page at its address, over the given parts of the service. */
export function mountCollection(
  content: ReactNode,
  service: Partial<Record<keyof Domain, () => object>>,
  search = '',
) {
  // Toasts are the module's own, and would lie over the next test's page.
  onTestFinished(dismissToasts)
  return mountScreen(
    <NuqsTestingAdapter hasMemory searchParams={search}>
      <SessionProvider
        initialSession={{ accessToken: 'token' } as Session}
        initialUser={{} as User}
      >
        <SidebarProvider>
          <WorkspacePanelsProvider>
            <SidebarPeekStateProvider>
              <ExportJobsProvider>{content}</ExportJobsProvider>
            </SidebarPeekStateProvider>
          </WorkspacePanelsProvider>
        </SidebarProvider>
      </SessionProvider>
    </NuqsTestingAdapter>,
    service as unknown as Domain,
    { path: '/collection/:collectionId', address: '/collection/trip' },
  )
}
