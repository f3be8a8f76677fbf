import { type ReactNode, useLayoutEffect, useRef } from 'react'

import { takeLostFocus } from '../../design-system/index.ts'
import { SOCIAL_NETWORK_NAMES } from '../../features/connections/index.ts'
import type { PublishedPublicationRef, SocialConnection } from '../../foundation/api/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import {
  InstagramReelForm,
  InstagramStoryForm,
  keptFieldsOf,
  type PostSuggestions,
  type PublishingAccount,
  tiktokCreatorInfoOf,
  TiktokPublishForm,
  YoutubePublishForm,
} from '../forms/index.ts'
import {
  isYoutubeShort,
  networkOf,
  type PublishNetwork,
  type PublishTarget,
} from '../publications/index.ts'
import type { ExportRequest } from './export-request.ts'
import { PublishDoneView } from './publish-done-view.tsx'
import { PublishProcessingView } from './publish-processing-view.tsx'
import { usePublishSubmit } from './use-publish-submit.ts'
import type { PublishConnections } from './use-publish-target.ts'
import { useRenderDownload } from './use-render-download.ts'

export type PublishStepsProps = {
  request: ExportRequest
  platform: PublishTarget
  suggestions: PostSuggestions
  connections: PublishConnections
  onBack: () => void
  onPublishAsReel: () => void
  onGoToCalendar: (publication: PublishedPublicationRef | undefined) => void
  onDone: () => void
}

/** One post, from its form through the wait to its outcome. */
export function PublishSteps({
  request,
  platform,
  suggestions,
  connections,
  ...actions
}: PublishStepsProps) {
  const { user } = useUser()
  const { capabilities, saved } = useRenderDownload(request)
  const { state, submit, backToForm } = usePublishSubmit(request, platform, connections)
  const network = networkOf(platform)
  const connection = user?.socialNetworks[network]
  const account = accountOf(network, connection)
  const formBox = useRef<HTMLDivElement>(null)
  const isFormShown = state.step === 'social-form'
  useLayoutEffect(() => {
    if (isFormShown) takeLostFocus(formBox.current!.querySelector('h2'))
  }, [isFormShown])

  if (state.step === 'social-done') {
    const { isScheduled, publication } = state
    const finish = isScheduled ? () => actions.onGoToCalendar(publication) : actions.onDone
    return (
      <PublishDoneView
        {...{ isScheduled, platform, account }}
        onFinish={finish}
        onPublishAgain={backToForm}
      />
    )
  }

  const isProcessing = state.step === 'social-processing'
  const form = {
    account,
    initialData: platform === 'youtube' ? suggestions.youtube : suggestions.tiktok,
    isSuggestionPending: suggestions.status === 'generating',
    renderCapabilities: capabilities,
    savedDownloadSettings: saved,
    feedback: isProcessing ? undefined : state.feedback,
    keptFields: keptFieldsOf(request.project.id, platform),
    onBack: actions.onBack,
    onPublishSocial: submit,
  }
  const forms: Record<PublishTarget, ReactNode> = {
    tiktok: <TiktokPublishForm {...form} creatorInfo={tiktokCreatorInfoOf(connection)} />,
    youtube: (
      <YoutubePublishForm {...form} isYoutubeShortEligible={isYoutubeShort(request.project)} />
    ),
    instagramReel: <InstagramReelForm {...form} />,
    instagramStory: <InstagramStoryForm {...form} onPublishAsReel={actions.onPublishAsReel} />,
  }
  return (
    <>
      {isProcessing && (
        <PublishProcessingView {...state} platformName={SOCIAL_NETWORK_NAMES[network]} />
      )}
      {/* Hidden, not gone: a refusal returns to all that was typed. */}
      <div
        ref={formBox}
        data-wide-step={isProcessing ? undefined : ''}
        className={isProcessing ? 'hidden' : 'contents'}
      >
        {forms[platform]}
      </div>
    </>
  )
}

function accountOf(
  network: PublishNetwork,
  connection: SocialConnection | null | undefined,
): PublishingAccount {
  const { name, displayName, profilePictureUrl = '' } = connection ?? {}
  const shown = network === 'instagram' ? name : displayName || name
  return { name: shown?.replace(/^@/, '') ?? '', avatarUrl: profilePictureUrl }
}
