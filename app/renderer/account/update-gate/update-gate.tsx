import type { DesktopUpdatesBridge } from '@kavrix/desktop-bridge'
import { type ReactNode, useState } from 'react'

import { cn } from '../../design-system/index.ts'
import { UpdateScreen } from './update-screen.tsx'
import { isUpdateBlocking, useDesktopUpdate } from './use-desktop-update.ts'
import { useUpdateReadyToast } from './use-update-ready-toast.ts'

export type UpdateGateProps = {
  updates: DesktopUpdatesBridge
  openDownloadPage: () => Promise<void>
  children: ReactNode
}

/**
 * Holds the application back while an update has to finish first. One that is open already is only
 * covered: before it restarts it may have to ask about its work.
 */
export function UpdateGate({ updates, openDownloadPage, children }: UpdateGateProps) {
  const state = useDesktopUpdate(updates)
  useUpdateReadyToast(state, updates)
  const isBlocking = isUpdateBlocking(state)
  const [hasOpened, setOpened] = useState(false)
  if (!isBlocking && !hasOpened) setOpened(true)

  return (
    <>
      {hasOpened && (
        <div className="contents" inert={isBlocking}>
          {children}
        </div>
      )}
      {isBlocking && (
        <main
          className={cn(
            'grid min-h-dvh place-items-center bg-surface-variant p-6 dark:bg-background',
            hasOpened && 'fixed inset-0 z-toast',
          )}
        >
          <section className="w-full max-w-md rounded-card border border-outline bg-surface p-8 text-center text-balance shadow-medium">
            <UpdateScreen state={state} updates={updates} openDownloadPage={openDownloadPage} />
          </section>
        </main>
      )}
    </>
  )
}
