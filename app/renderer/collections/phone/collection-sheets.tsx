import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { TitledBottomSheet } from '../../clip-tools/studio/index.ts'
import { Button, TextField } from '../../design-system/index.ts'
import { MAX_COLLECTION_NAME_LENGTH } from '../screen/index.ts'

type SheetState = { open: boolean; onOpenChange: (open: boolean) => void }

type CollectionMoreSheetProps = SheetState &
  Record<'onDownload' | 'onRename' | 'onMove' | 'onDelete', () => void>

export function CollectionMoreSheet({ open, onOpenChange, ...actions }: CollectionMoreSheetProps) {
  const { t } = useTranslation('collection_v2')
  const rowOf = (label: string, action: () => void, intent: 'neutral' | 'danger' = 'neutral') => (
    <Button
      variant="ghost"
      intent={intent}
      className="justify-start font-medium"
      onClick={() => {
        onOpenChange(false)
        action()
      }}
    >
      {label}
    </Button>
  )
  return (
    <TitledBottomSheet fitsContent open={open} onOpenChange={onOpenChange} title={t('header.more')}>
      <div className="flex flex-col pb-4">
        {rowOf(t('share.download'), actions.onDownload)}
        {rowOf(t('header.rename'), actions.onRename)}
        {rowOf(t('header.move_to_folder'), actions.onMove)}
        {rowOf(t('header.delete'), actions.onDelete, 'danger')}
      </div>
    </TitledBottomSheet>
  )
}

type RenameProps = { name: string; onSave: (name: string) => void }

export function RenameSheet({ name, onSave, ...state }: SheetState & RenameProps) {
  const { t } = useTranslation('collection_v2')
  function save(typed: string): void {
    onSave(typed)
    state.onOpenChange(false)
  }
  return (
    <TitledBottomSheet fitsContent {...state} title={t('header.rename')}>
      <RenameForm name={name} onSave={save} />
    </TitledBottomSheet>
  )
}

/** Ends with the sheet, and so does a name that was not saved. */
function RenameForm({ name, onSave }: RenameProps) {
  const { t } = useTranslation('collection_v2')
  const [text, setText] = useState(name)
  function save(event: FormEvent): void {
    event.preventDefault()
    onSave(text)
  }
  return (
    <form className="flex flex-col gap-3 px-4 pt-1 pb-4" onSubmit={save}>
      <TextField
        aria-label={t('mobile.collection_name')}
        maxLength={MAX_COLLECTION_NAME_LENGTH}
        value={text}
        onValueChange={setText}
      />
      <Button type="submit" disabled={text.trim() === ''}>
        {t('text.save')}
      </Button>
    </form>
  )
}
