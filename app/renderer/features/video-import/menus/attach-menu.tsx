/*
 * Joins the plus menu, a hidden file input and one of two import surfaces into a composer's attach
 * control. A picked entry goes through `select`, which clicks the file input, calls the host's
 * recorder or opens the import surface. Files from the input and from the surface both end in
 * `onFilesPicked`, and one `open` state drives whichever surface is mounted.
 */
import { type RefObject, useRef, useState } from 'react'

import { HiddenFileInput } from '../../uploads/index.ts'
import { ImportSheetDialog } from '../deferred-dialogs.tsx'
import type { OnImported } from '../server-import/index.ts'
import { ComposerImportMenu, type LocalImportSources } from './import-choice.tsx'
import { PlusMenu, type PlusMenuItemId } from './plus-menu.tsx'

export type AttachMenuProps = {
  accept: string
  isDisabled?: boolean
  /** Said in place of opening while the menu is disabled. */
  busyNotice?: string | null
  onFilesPicked: (files: File[]) => void
  onImported: OnImported
  onRecord: () => void
  projectId?: string
  /** With them, importing takes links on this computer; without, it opens the import sheet. */
  localSources?: LocalImportSources
  /** Lets other controls of the host open the same chooser. */
  fileInputRef?: RefObject<HTMLInputElement | null>
}

export function AttachMenu({
  accept,
  isDisabled,
  busyNotice,
  onFilesPicked,
  onImported,
  onRecord,
  projectId,
  localSources,
  fileInputRef,
}: AttachMenuProps) {
  const ownInput = useRef<HTMLInputElement>(null)
  // A host that passes its own ref gets the input attached to it, so a click from outside and one
  // from the menu reach the same element.
  const input = fileInputRef ?? ownInput
  const [open, onOpenChange] = useState(false)
  const onChooseFile = () => input.current?.click()
  const surface = { open, onOpenChange, onFilesPicked, onChooseFile }

  function select(id: PlusMenuItemId): void {
    // The menu refuses to open only when it has a notice to show, so a disabled control without
    // `busyNotice` still opens and its entries are stopped here.
    if (isDisabled) return
    if (id === 'upload') onChooseFile()
    else if (id === 'record') onRecord()
    else onOpenChange(true)
  }

  return (
    <>
      <HiddenFileInput ref={input} accept={accept} multiple onFiles={onFilesPicked} />
      <PlusMenu blockedNotice={isDisabled ? busyNotice : null} onSelect={select} />
      {localSources ? (
        <ComposerImportMenu {...surface} sources={localSources} />
      ) : (
        <ImportSheetDialog {...surface} projectId={projectId} onImported={onImported} />
      )}
    </>
  )
}
