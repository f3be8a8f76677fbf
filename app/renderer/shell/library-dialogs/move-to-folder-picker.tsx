/*
 * Lets the person pick a folder for a project, or none, and reports the pick when it is submitted.
 * The choice is kept here and starts from the folder the project lies in. Each new `target` object
 * resets it, which is also how the owner selects a folder that has just been created. The folders
 * are drawn as toggle buttons, and the chosen one scrolls itself into view.
 */
import { CheckIcon, PlusIcon } from 'lucide-react'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  cn,
  DialogBody,
  DialogFooter,
  ResponsiveDialog,
} from '../../design-system/index.ts'
import { type FolderView, isPendingFolder } from '../library/index.ts'

export type MoveTarget = {
  projectId: string
  /** Where the project lies now; null outside any folder. */
  folderId: string | null
}

export type MoveToFolderPickerProps = {
  target: MoveTarget | null
  folders: readonly FolderView[]
  /**
   * Receives the target's `projectId` as its first argument; a null folder takes the project out
   * of its folder.
   */
  onMove: (collectionId: string, folderId: string | null) => void
  onCreateFolder: () => void
  onClose: () => void
}

export function MoveToFolderPicker({
  target,
  folders,
  onMove,
  onCreateFolder,
  onClose,
}: MoveToFolderPickerProps) {
  const { t } = useTranslation()
  const [choice, setChoice] = useState(target?.folderId ?? null)
  const [lastTarget, setLastTarget] = useState(target)
  // Compared by identity and set during render, so the old choice is never painted for a new
  // target. An equal but newly built object also resets the choice, so the owner has to keep it
  // stable between renders. A null target is skipped: the choice stays as it was while the dialog
  // closes.
  if (target && target !== lastTarget) {
    setLastTarget(target)
    setChoice(target.folderId)
  }

  // Folders that `isPendingFolder` picks out are not offered, so their ids never reach `onMove`.
  return (
    <ResponsiveDialog
      open={target !== null}
      onOpenChange={onClose}
      contentSize="sm"
      title={t('workspace:move.title')}
      closeButtonAriaLabel={t('common:cancel')}
    >
      <p aria-hidden className="pr-10 text-headline-2">
        {t('workspace:move.title')}
      </p>
      <DialogBody inset className="flex max-h-80 flex-col gap-0.5 pt-4">
        <FolderOption isChosen={choice === null} onChoose={() => setChoice(null)}>
          {t('workspace:move.no_folder')}
        </FolderOption>
        {folders
          .filter(({ id }) => !isPendingFolder(id))
          .map(({ id, name }) => (
            <FolderOption key={id} isChosen={choice === id} onChoose={() => setChoice(id)}>
              {name}
            </FolderOption>
          ))}
      </DialogBody>
      <Button
        variant="ghost"
        intent="neutral"
        size="sm"
        className="mt-2 self-start"
        onClick={onCreateFolder}
      >
        <PlusIcon />
        {t('workspace:move.new_folder')}
      </Button>
      <DialogFooter className="grid grid-cols-2 pt-6">
        <Button variant="tinted" intent="basic" onClick={onClose}>
          {t('common:cancel')}
        </Button>
        <Button
          onClick={() => {
            // Called even if the choice is the folder the project already lies in. The dialog then
            // closes without waiting for the move.
            if (target) onMove(target.projectId, choice)
            onClose()
          }}
        >
          {t('workspace:move.submit')}
        </Button>
      </DialogFooter>
    </ResponsiveDialog>
  )
}

type FolderOptionProps = { isChosen: boolean; onChoose: () => void; children: ReactNode }

function FolderOption({ isChosen, onChoose, children }: FolderOptionProps) {
  const button = useRef<HTMLButtonElement>(null)
  // A folder that was just created is chosen at the end of the list.
  useEffect(() => {
    // With `nearest` the list scrolls just as far as needed, and not at all if the option is in
    // sight. It also runs on mount, so a folder far down is visible on opening.
    if (isChosen) button.current?.scrollIntoView({ block: 'nearest' })
  }, [isChosen])
  return (
    <Button
      ref={button}
      variant="ghost"
      intent="neutral"
      size="sm"
      aria-pressed={isChosen}
      className={cn('w-full justify-start font-normal', isChosen && 'bg-role/8 font-medium')}
      onClick={onChoose}
    >
      <span className="min-w-0 flex-1 truncate text-left">{children}</span>
      {isChosen && <CheckIcon aria-hidden className="text-main" />}
    </Button>
  )
}
