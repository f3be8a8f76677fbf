import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { AlertBanner, Button, showToast } from '../../design-system/index.ts'
import { fileOfPendingUpload } from '../../features/attachments/index.ts'
import {
  resumeLabelOf,
  useConversationComposer,
  useConversationUploads,
  useInterruptedUploads,
} from '../../features/conversations/index.ts'
import { HiddenFileInput, RESOURCE_ACCEPT } from '../../features/uploads/index.ts'
import type { Conversation } from '../../foundation/api/index.ts'
import { useDesktopApp } from '../../foundation/desktop-app/index.ts'
import { reportError } from '../../foundation/error-reporting/index.ts'
import { useRunningWorkNote } from '../../shell/interrupted-work/index.ts'

const reportResume = (error: unknown) =>
  reportError({ error, tags: { assistant: 'resume-upload' } })

/** Offers to go on with the uploads that a reload or a quit cut off. */
export function ResumeUploadsBanner({ thread }: { thread: Conversation }) {
  const { t } = useTranslation('assistant')
  const desktopApp = useDesktopApp()
  const { resume, enqueue, items } = useConversationUploads()
  const records = useInterruptedUploads(thread)
  const { resumeButtonRef } = useConversationComposer()
  const input = useRef<HTMLInputElement>(null)
  const [isMatching, setMatching] = useState(false)
  // A resumed upload belongs to no batch, which would otherwise keep the note.
  const isUploading = items.some(
    ({ mediaId, state }) => state.status === 'uploading' && mediaId && thread.media?.[mediaId],
  )
  useRunningWorkNote('upload', isUploading ? thread.conversationId : undefined)
  if (records.length === 0) return null

  async function resumeAll(): Promise<void> {
    const resumed = await Promise.all(records.map(resume))
    if (resumed.includes(null)) input.current?.click()
  }

  async function resumePicked(files: File[]): Promise<void> {
    setMatching(true)
    for (const picked of files) {
      const file = await fileOfPendingUpload(picked, records, desktopApp).catch(reportResume)
      if (file) enqueue([file])
      else
        showToast({ status: 'alert', title: t('thread.resume_other_file', { name: picked.name }) })
    }
    setMatching(false)
  }

  return (
    <AlertBanner intent="info">
      <span className="flex-1">{t('thread.resume_title')}</span>
      <HiddenFileInput
        ref={input}
        accept={RESOURCE_ACCEPT}
        multiple
        onFiles={(files) => void resumePicked(files)}
      />
      <Button
        ref={resumeButtonRef}
        variant="tinted"
        intent="basic"
        size="sm"
        isLoading={isMatching}
        onClick={() => void resumeAll().catch(reportResume)}
      >
        {t(resumeLabelOf(records))}
      </Button>
    </AlertBanner>
  )
}
