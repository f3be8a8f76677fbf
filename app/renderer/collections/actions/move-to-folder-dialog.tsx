/*
 * Puts a collection into a library folder, takes it out of one, or makes a new folder and moves it
 * there. The listed places and the new-folder form end in the same move step, which closes the
 * dialog and then waits for the result. The form's text lives here rather than in the library, so
 * nothing is created until a name is submitted.
 */
import { CheckIcon, FolderIcon, FolderXIcon, PlusIcon } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  cn,
  DialogBody,
  showToast,
  TextField,
  useSingleTask,
} from '../../design-system/index.ts'
import { MAX_NAME_LENGTH } from '../../shell/library-dialogs/index.ts'
import { isPendingFolder, useLibraryFolders } from '../../shell/library/index.ts'
import { type OpenState, SimpleDialog } from './simple-dialog.tsx'

export function MoveToFolderDialog({
  collectionId,
  ...state
}: OpenState & { collectionId: string }) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'move' })
  const { folders, parentOf, moveToFolder, createFolder } = useLibraryFolders(state.open)
  // A collection without a parent becomes null here, which equals the id of the "no folder" entry,
  // so that entry gets the check mark.
  const currentId = parentOf.get(collectionId) ?? null
  // Folders that are still pending are left out, so a move can't be aimed at one from this list.
  const places = [
    { id: null, name: t('no_folder') },
    ...folders.filter(({ id }) => !isPendingFolder(id)),
  ]

  // The dialog closes before the move is awaited, so it doesn't stay up during the request. The
  // toast depends on the result: a falsy one shows no success message.
  async function move(folderId: string | null, name: string): Promise<void> {
    state.onOpenChange(false)
    if (await moveToFolder(collectionId, folderId)) showToast({ title: t('moved', { name }) })
  }

  return (
    <SimpleDialog {...state} title={t('title')}>
      <DialogBody inset className="flex max-h-80 flex-col gap-0.5">
        {places.map(({ id, name }) => (
          <Button
            key={id}
            variant="ghost"
            intent="neutral"
            size="sm"
            aria-current={id === currentId}
            className={cn(
              'w-full justify-start gap-2.5 font-normal',
              id === currentId && 'bg-role/8 font-medium',
            )}
            onClick={() => void move(id, name)}
          >
            {id === null ? <FolderXIcon aria-hidden /> : <FolderIcon aria-hidden />}
            <span className="min-w-0 flex-1 truncate text-left">{name}</span>
            {id === currentId && <CheckIcon aria-hidden className="text-main" />}
          </Button>
        ))}
      </DialogBody>
      <NewFolder onCreate={async (name) => void move(await createFolder(name), name)} />
    </SimpleDialog>
  )
}

function NewFolder({ onCreate }: { onCreate: (name: string) => Promise<void> }) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'move' })
  // Null shows the button and a string shows the form. The empty string counts as open, which is
  // why the check below compares with null instead of testing for truth.
  const [text, setText] = useState<string | null>(null)
  const { isRunning, run } = useSingleTask()
  if (text === null) {
    return (
      <Button
        variant="ghost"
        intent="neutral"
        size="sm"
        className="mt-3 self-start"
        onClick={() => setText('')}
      >
        <PlusIcon aria-hidden />
        {t('new_folder')}
      </Button>
    )
  }

  function submit(event: FormEvent): void {
    event.preventDefault()
    // A name of nothing but spaces trims to an empty string and is ignored, leaving the form open.
    // Otherwise the second callback sets the text back to null, which brings the button back.
    const name = text?.trim()
    if (name)
      void run(
        () => onCreate(name),
        () => setText(null),
      )
  }
  return (
    <form className="mt-3 flex items-center gap-2" onSubmit={submit}>
      <TextField
        autoFocus
        inputSize="sm"
        value={text}
        maxLength={MAX_NAME_LENGTH}
        aria-label={t('new_folder')}
        placeholder={t('new_folder_placeholder')}
        onValueChange={setText}
      />
      <Button type="submit" size="sm" isLoading={isRunning}>
        {t('create_and_move')}
      </Button>
    </form>
  )
}
