import { useEffect } from 'react'

import { createLive, useLive } from '../../foundation/live-value/index.ts'
import { useBeforeUnloadGuard } from '../../shell/use-before-unload-guard.ts'
import { type BrollUploadStore, createBrollUploadStore } from './b-roll-upload-store.ts'

/** By collection. What is on its way waits here while its page is closed. */
const stores = new Map<string, BrollUploadStore>()
const busy = createLive(false)

export function brollUploadsOf(collectionId: string): BrollUploadStore {
  const held = stores.get(collectionId)
  if (held) return held
  const store = createBrollUploadStore()
  store.subscribe(() => busy.set([...stores.values()].some(({ isBusy }) => isBusy())))
  stores.set(collectionId, store)
  return store
}

/** For what stands above all pages of an account: nothing of it may meet the next person. */
export function useHeldBrolls(): void {
  useBeforeUnloadGuard(useLive(busy))
  useEffect(
    () => () => {
      for (const { getTrims, endTrim } of stores.values()) {
        for (const { previewUrl } of getTrims()) endTrim(previewUrl)
      }
      stores.clear()
      busy.set(false)
    },
    [],
  )
}
