/*
 * Wraps the video import dialogs so that their code is loaded on first use instead of at start.
 * The wrappers take the same props as the dialogs, so callers need not know about the loading. A
 * refused import is shown through one of them, mounted only while there is a step to resolve.
 */
import { type ComponentType, lazy, Suspense, useState } from 'react'

import type { ImportSheetDialogProps } from './import-sheet/import-sheet-dialog.tsx'
import type { ServerImport } from './server-import/index.ts'

/** A dialog whose code is fetched when it first opens; from then on it stays, with its state. */
function deferred<Props extends { open: boolean }>(load: () => Promise<ComponentType<Props>>) {
  // React's lazy expects a module with a default export, so the named component is wrapped in one.
  const Loaded = lazy(async () => ({ default: await load() }))
  return function DeferredDialog(props: Props) {
    const [wasOpened, setOpened] = useState(false)
    // Setting state while rendering makes React render again at once. The flag is never reset, so
    // closing passes open as false to a dialog that stays mounted.
    if (props.open && !wasOpened) setOpened(true)
    return <Suspense>{wasOpened && <Loaded {...props} />}</Suspense>
  }
}

export const ImportVideoDialog = deferred(
  async () => (await import('./import-dialog/import-video-dialog.tsx')).ImportVideoDialog,
)

export const ImportSheetDialog = deferred(
  async () => (await import('./import-sheet/import-sheet-dialog.tsx')).ImportSheetDialog,
)

export const SocialMediaVideosDialog = deferred(
  async () =>
    (await import('./channel-picker/social-media-videos-dialog.tsx')).SocialMediaVideosDialog,
)

type ImportRefusalSheetProps = Pick<ImportSheetDialogProps, 'onFilesPicked' | 'onChooseFile'> & {
  serverImport: ServerImport
}

/** Opens the import sheet at the page that resolves a refused link. */
export function ImportRefusalSheet({ serverImport, ...fileActions }: ImportRefusalSheetProps) {
  // The step also serves, as JSON, as the sheet's key: a different refusal mounts a new sheet that
  // starts at its own step, while an equal one keeps the current sheet and its state.
  const { refusalStep, closeRefusal, projectId, onImported } = serverImport
  if (!refusalStep) return null
  return (
    <ImportSheetDialog
      key={JSON.stringify(refusalStep)}
      open
      onOpenChange={closeRefusal}
      startStep={refusalStep}
      projectId={projectId}
      onImported={onImported}
      {...fileActions}
    />
  )
}
