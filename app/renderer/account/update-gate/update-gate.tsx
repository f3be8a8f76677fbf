import type { DesktopUpdatesBridge } from '@kavrix/desktop-bridge'
import type { ReactNode } from 'react'

import { CardScreen } from '../card-screen.tsx'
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
    <CardScreen>
      <UpdateScreen state={state} updates={updates} openDownloadPage={openDownloadPage} />
    </CardScreen>
  )
}
