import { SquareIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { IconButton, Tooltip, TooltipContent, TooltipTrigger } from '../../design-system/index.ts'
import { isStartingRunId } from '../run-state/index.ts'
import { CancelRunDialog } from '../runs/index.ts'

export function CancelRunButton({ runId }: { runId: string }) {
  const { t } = useTranslation('shared')
  const [isOpen, setOpen] = useState(false)
  const isStarting = isStartingRunId(runId)
  return (
    <>
      <Tooltip>
        <TooltipTrigger asChild>
          <IconButton
            size="sm"
            shape="pill"
            aria-label={t('cancel_run.button')}
            disabled={isStarting}
            onClick={() => setOpen(true)}
          >
            <SquareIcon className="scale-75 fill-current" />
          </IconButton>
        </TooltipTrigger>
        <TooltipContent>{t('cancel_run.button')}</TooltipContent>
      </Tooltip>
      {!isStarting && <CancelRunDialog runId={runId} isOpen={isOpen} onOpenChange={setOpen} />}
    </>
  )
}
