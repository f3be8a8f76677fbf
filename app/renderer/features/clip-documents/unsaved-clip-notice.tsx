import { CloudAlertIcon, CloudOffIcon } from 'lucide-react'
import { useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { isClipSaveRetrying, subscribeClipSavesPending } from './save-queue.ts'

function subscribeConnection(listener: () => void): () => void {
  window.addEventListener('online', listener)
  window.addEventListener('offline', listener)
  return () => {
    window.removeEventListener('online', listener)
    window.removeEventListener('offline', listener)
  }
}

/** Stands for as long as a clip's changes cannot be saved. */
export function UnsavedClipNotice({ projectId }: { projectId: string }) {
  const { t } = useTranslation('native-editor')
  const isRetrying = useSyncExternalStore(subscribeClipSavesPending, () =>
    isClipSaveRetrying(projectId),
  )
  const isOnline = useSyncExternalStore(subscribeConnection, () => navigator.onLine)
  const Glyph = isOnline ? CloudAlertIcon : CloudOffIcon
  const label = t(isOnline ? 'controls.unsaved_retrying' : 'controls.unsaved_offline')
  return (
    <span role="status" className="contents">
      {isRetrying && (
        <span
          title={label}
          className="flex min-w-0 items-center gap-1.5 rounded-full bg-alert-container px-2 py-0.5 text-caption text-on-alert-container"
        >
          <Glyph aria-hidden className="size-3.5 shrink-0" />
          <span className="truncate">{label}</span>
        </span>
      )}
    </span>
  )
}
