import type { DesktopUpdatesBridge } from '@kavrix/desktop-bridge'
import type { ReactNode } from 'react'

import { UpdateScreen } from './update-screen.tsx'
import { isUpdateBlocking, useDesktopUpdate } from './use-desktop-update.ts'
import { useUpdateReadyToast } from './use-update-ready-toast.ts'

export type UpdateGateProps = {
  updates: DesktopUpdatesBridge
  openDownloadPage: () => Promise<void>
  children: ReactNode
}

/** Holds the application back while an update has to finish first. */
export function UpdateGate({ updates, openDownloadPage, children }: UpdateGateProps) {
  const state = useDesktopUpdate(updates)
  useUpdateReadyToast(state, updates)
  if (!isUpdateBlocking(state)) return children

  return (
    <main className="grid min-h-dvh place-items-center bg-surface-variant p-6 dark:bg-background">
      <section className="w-full max-w-md rounded-card border border-outline bg-surface p-8 text-center text-balance shadow-medium">
        <UpdateScreen state={state} updates={updates} openDownloadPage={openDownloadPage} />
      </section>
    </main>
  )
}
