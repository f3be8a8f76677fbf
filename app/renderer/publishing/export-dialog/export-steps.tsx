import { useState } from 'react'
import { flushSync } from 'react-dom'
import { useNavigate } from 'react-router'

import { useAppPaths } from '../../foundation/locale/index.ts'
import { usePostSuggestions } from '../forms/index.ts'
import { calendarPublicationHref, type PublishTarget } from '../publications/index.ts'
import { ExportChoiceView } from './export-choice-view.tsx'
import type { ExportRequest } from './export-request.ts'
import { PublishSteps } from './publish-steps.tsx'
import { RenderSettingsForm } from './render-settings-form.tsx'
import { usePublishTarget } from './use-publish-target.ts'
import { useRenderDownload, useSaveDownloadSettings } from './use-render-download.ts'

type ExportStep = 'choose' | 'download-settings' | PublishTarget

/** What the dialog shows from one opening to its closing. */
export function ExportSteps({ request, onClose }: { request: ExportRequest; onClose: () => void }) {
  const { project, revision, intent } = request
  const navigate = useNavigate()
  const { calendar } = useAppPaths()
  const [step, setStep] = useState<ExportStep>(
    intent === 'choose-quality' ? 'download-settings' : 'choose',
  )
  const suggestions = usePostSuggestions(project.id, typeof revision === 'number' ? revision : null)
  const { publishTo, connections } = usePublishTarget(setStep)
  const { capabilities, saved, download } = useRenderDownload(request)
  const { mutate: saveSettings } = useSaveDownloadSettings()

  const goToCalendar = (publication?: { id: string; scheduleAt: string }) => {
    // The dialog gives its place in the history back before another page takes one.
    flushSync(onClose)
    void navigate(publication ? calendarPublicationHref(calendar, publication) : calendar)
  }

  if (step === 'choose') {
    return (
      <ExportChoiceView
        {...{ project, connections }}
        suggestionStatus={suggestions.status}
        onPublish={publishTo}
        onViewScheduled={goToCalendar}
        onDownload={intent === 'publish' ? undefined : () => setStep('download-settings')}
      />
    )
  }
  if (step === 'download-settings') {
    return (
      <RenderSettingsForm
        {...{ capabilities, saved }}
        onBack={intent === 'choose-quality' ? undefined : () => setStep('choose')}
        onDownload={(settings, shouldSave) => {
          if (shouldSave || saved) saveSettings(shouldSave ? settings : null)
          onClose()
          download(settings)
        }}
      />
    )
  }
  return (
    <PublishSteps
      key={step}
      {...{ request, suggestions, connections }}
      platform={step}
      onBack={() => setStep('choose')}
      onPublishAsReel={() => setStep('instagramReel')}
      onGoToCalendar={goToCalendar}
      onDone={onClose}
    />
  )
}
