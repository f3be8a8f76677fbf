/*
 * Takes a video link as text and hands it up through onImport, keeping the "unsupported" message
 * tied to the text it was about.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { twitchVideoUrl } from '../../links/index.ts'
import { VideoLinkForm } from '../../pieces/video-link-form.tsx'

type ImportLinkStepProps = {
  isUnsupported: boolean
  isImporting: boolean
  onImport: (link: string) => void
}

/** Whether a link can be imported is for the service to say. */
export function ImportLinkStep({ isUnsupported, isImporting, onImport }: ImportLinkStepProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'import_sheet' })
  const [text, setText] = useState('')
  // The text as it stood at the last submit. The error shows only while the field still equals it,
  // so changing one character hides the message and typing the same text again brings it back.
  const [submitted, setSubmitted] = useState('')
  return (
    <VideoLinkForm
      value={text}
      onValueChange={setText}
      onSubmit={(link) => {
        setSubmitted(text)
        onImport(link)
      }}
      label={t('link.label')}
      isLabelShown
      placeholder={`${twitchVideoUrl('')}…`}
      submitLabel={t('import')}
      isBusy={isImporting}
      hint={t('link.hint')}
      error={isUnsupported && text === submitted ? t('link.unsupported') : null}
    />
  )
}
