/*
 * Loads the code of the clip trim dialog on first render and shows nothing until it has arrived.
 */
import { lazy, Suspense } from 'react'

import type { TrimModalProps } from './dialog/trim-modal.tsx'

/**
 * lazy expects a default export, so the named one is passed on as such.
 */
const LoadedModal = lazy(async () => ({
  default: (await import('./dialog/studio-clip-trim-modal.tsx')).StudioClipTrimModal,
}))

export function StudioClipTrimModal(props: TrimModalProps) {
  return (
    <Suspense>
      <LoadedModal {...props} />
    </Suspense>
  )
}
