import { VideoIcon } from 'lucide-react'
import { lazy, Suspense, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, showToast, useIsBelowDesktop } from '../../design-system/index.ts'
import { trackEvent } from '../../foundation/analytics/index.ts'
import { reportError } from '../../foundation/error-reporting/index.ts'
import { useLeaveCondition } from '../../shell/leave-conditions.ts'
import { useBeforeUnloadGuard } from '../../shell/use-before-unload-guard.ts'
import type { RewindTrim } from '../record-overlay/index.ts'
import { StudioClipTrimModal } from '../trim/index.ts'

const RecordOverlayDialog = lazy(async () => ({
  default: (await import('../record-overlay/index.ts')).RecordOverlayDialog,
}))

/** Hands the segments on in their order, the rewound ones cut. */
function useSegmentQueue(onFile: (file: File) => void) {
  const { t } = useTranslation('studio', { keyPrefix: 'trim' })
  const queue = useRef(Promise.resolve())
  const [waitingCount, setWaitingCount] = useState(0)
  useBeforeUnloadGuard(waitingCount > 0)
  useLeaveCondition(waitingCount > 0, () => queue.current.then(() => true))

  async function cutOrWhole(file: File, trim: RewindTrim): Promise<File> {
    try {
      const { cutSegment } = await import('./cut-segment.ts')
      return await cutSegment(file, trim)
    } catch (error) {
      reportError({ error })
      showToast({
        status: 'alert',
        title: t('cut_failed_title'),
        description: t('cut_failed_description'),
      })
      return file
    }
  }

  function add(file: File, trim: RewindTrim | undefined): void {
    setWaitingCount((count) => count + 1)
    queue.current = queue.current
      .then(async () => onFile(trim ? await cutOrWhole(file, trim) : file))
      .catch((error: unknown) => reportError({ error }))
      .finally(() => setWaitingCount((count) => count - 1))
  }

  return { add, isWorking: waitingCount > 0 }
}

export function RecordOverlayButton({ onFileRecorded }: { onFileRecorded: (file: File) => void }) {
  const { t } = useTranslation('studio')
  const isCompact = useIsBelowDesktop()
  const [isOpen, setOpen] = useState(false)
  const [prompterText, setPrompterText] = useState('')
  const segments = useSegmentQueue(onFileRecorded)
  const close = () => setOpen(false)
  return (
    <>
      {!isCompact && (
        <Button className="w-full" isLoading={segments.isWorking} onClick={() => setOpen(true)}>
          <VideoIcon aria-hidden className="size-4" />
          {t('sidebar.record')}
        </Button>
      )}
      {isOpen && (
        <Suspense>
          <RecordOverlayDialog
            open
            onClose={close}
            onDiscardAndExit={close}
            onRecordingFile={segments.add}
            prompterText={prompterText}
            onPrompterTextChange={setPrompterText}
            renderTrimModal={({ clip, ...handlers }) => (
              <StudioClipTrimModal scene={clip} {...handlers} />
            )}
            onTrack={trackEvent}
          />
        </Suspense>
      )}
    </>
  )
}
