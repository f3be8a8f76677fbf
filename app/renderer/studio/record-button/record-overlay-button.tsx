import { VideoIcon } from 'lucide-react'
import { lazy, Suspense, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, showToast, useIsBelowDesktop } from '../../design-system/index.ts'
import { trackEvent } from '../../foundation/analytics/index.ts'
import { reportError } from '../../foundation/error-reporting/index.ts'
import { storedText } from '../../foundation/stored-values/index.ts'
import type { RewindTrim } from '../record-overlay/index.ts'
import { StudioClipTrimModal } from '../trim/index.ts'

const RecordOverlayDialog = lazy(async () => ({
  default: (await import('../record-overlay/index.ts')).RecordOverlayDialog,
}))

/** Cuts rewound segments, one after the other. */
function useSegmentCuts() {
  const { t } = useTranslation('studio', { keyPrefix: 'trim' })
  const newest = useRef<Promise<unknown>>(Promise.resolve())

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

  return function cut(file: File, trim: RewindTrim): Promise<File> {
    const cutting = newest.current.then(() => cutOrWhole(file, trim))
    newest.current = cutting
    return cutting
  }
}

/** What is to be read out outlasts the panel with the button, and the application. */
function usePrompterText(projectId: string) {
  const stored = storedText(`recorder-script:${projectId}`)
  const [prompterText, setPrompterText] = useState(() => stored.read() ?? '')
  return {
    prompterText,
    onPrompterTextChange(text: string): void {
      setPrompterText(text)
      stored.write(text)
    },
  }
}

type RecordOverlayButtonProps = {
  projectId: string
  /** With a promise of what the person kept, if that is not all of it. */
  onFileRecorded: (file: File, cut?: Promise<File>) => void
  /** Asked before the recorder opens. */
  mayRecord: () => boolean
}

export function RecordOverlayButton({
  projectId,
  onFileRecorded,
  mayRecord,
}: RecordOverlayButtonProps) {
  const { t } = useTranslation('studio')
  const isCompact = useIsBelowDesktop()
  const [isOpen, setOpen] = useState(false)
  const prompter = usePrompterText(projectId)
  const cut = useSegmentCuts()
  const close = () => setOpen(false)
  return (
    <>
      {!isCompact && (
        <Button className="w-full" onClick={() => mayRecord() && setOpen(true)}>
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
            onRecordingFile={(file, trim) => onFileRecorded(file, trim && cut(file, trim))}
            {...prompter}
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
