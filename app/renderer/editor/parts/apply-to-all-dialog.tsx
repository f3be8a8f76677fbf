import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Checkbox } from '../../design-system/index.ts'
import { WarningDialog } from './warning-dialog.tsx'

type ApplyToAllDialogProps = {
  label: string
  description: string
  checked: boolean
  onCheckedChange: (checked: boolean) => void
}

/** The last row of a panel. Checking it asks first, since it changes clips that are out of sight. */
export function ApplyToAllDialog({
  label,
  description,
  checked,
  onCheckedChange,
}: ApplyToAllDialogProps) {
  const { t } = useTranslation('editor')
  const [isAsking, setAsking] = useState(false)
  return (
    <>
      <label className="flex w-full shrink-0 cursor-pointer items-center gap-2.5 border-t border-outline px-4 py-3 text-body-2">
        <Checkbox
          checked={checked}
          onCheckedChange={(isOn) => (isOn ? setAsking(true) : onCheckedChange(false))}
        />
        {label}
      </label>
      <WarningDialog
        tone="alert"
        className="w-screen [--dialog-width:488px]"
        open={isAsking}
        onOpenChange={setAsking}
        title={t('apply_to_all_dialog.title')}
        description={description}
        closeLabel={t('apply_to_all_dialog.close')}
        cancelLabel={t('apply_to_all_dialog.cancel')}
        confirmLabel={t('apply_to_all_dialog.apply')}
        onConfirm={() => {
          setAsking(false)
          onCheckedChange(true)
        }}
      />
    </>
  )
}
