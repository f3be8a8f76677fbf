/*
 * Asks before a run is cancelled: the button only opens the dialog, which receives the run and
 * collection ids and does the rest. The open state lives here, and the dialog closes itself
 * through the same setter.
 */
import { CircleStopIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { CancelRunDialog } from '../../assistant/runs/index.ts'
import { CompactButton } from '../../design-system/index.ts'

export function CollectionCancelRunButton(run: { runId: string; collectionId: string }) {
  const { t } = useTranslation('shared')
  const [isAsking, setAsking] = useState(false)
  return (
    <>
      <CompactButton tone="ghost" onClick={() => setAsking(true)}>
        <CircleStopIcon aria-hidden />
        {t('cancel_run.button')}
      </CompactButton>
      <CancelRunDialog {...run} isOpen={isAsking} onOpenChange={setAsking} />
    </>
  )
}
