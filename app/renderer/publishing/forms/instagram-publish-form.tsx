/*
 * Two Instagram forms, for a reel and for a story, around one shared frame. Each form creates its
 * own PublishForm and hands it to the frame, which puts the render and schedule fields below the
 * form's own content and draws the submit button. The reel collects a caption and two options that
 * are kept between visits; the story has nothing to fill in and submits an empty object. Either
 * form can hold the button back through hasIssue.
 */
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { AlertBanner, Button, Textarea } from '../../design-system/index.ts'
import { RenderSettingsFields, ScheduleFields } from './delivery-fields.tsx'
import { useKeptChoices, useSuggestedText } from './kept-fields.ts'
import {
  INSTAGRAM_CAPTION_LIMITS,
  instagramCaptionIssue,
  truncateUnits,
  suggestionDescription,
} from './post-text.ts'
import { OptionCheckCard, PublishFormField } from './publish-fields.tsx'
import { PublishFormFrame, type PublishingAccount } from './publish-form-frame.tsx'
import { type PublishForm, type PublishFormProps, usePublishForm } from './use-publish-form.ts'

/**
 * Counted in UTF-16 units, as truncateUnits compares text.length. The clamp and the counter share
 * it, so they have to change together.
 */
const CAPTION_MAX = 2200

type InstagramFormProps = PublishFormProps & { account: PublishingAccount }

export function InstagramReelForm(props: InstagramFormProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const { initialData, feedback } = props
  const form = usePublishForm('INSTAGRAM_REEL', props)
  const caption = useSuggestedText(
    props,
    'description',
    suggestionDescription(initialData),
    (text) => truncateUnits(text, CAPTION_MAX),
  )
  // The defaults stand in only for undefined, so a kept false for shareToFeed stays false.
  const { shareToFeed = true, aiGenerated = false, choose } = useKeptChoices(props)
  // The caption as last submitted from this mounted form; undefined until then, which matches no
  // caption.
  const [sentCaption, setSentCaption] = useState<string>()
  // A rejection applies only to the very text that was sent. Any edit lifts the error and frees
  // the button, and typing the same text again brings both back.
  const isRejected = feedback?.invalidField === 'description' && caption.value === sentCaption
  // The limits that can be checked here come before the rejection. The result is the end of a
  // translation key, or false when there is nothing to report.
  const issue = instagramCaptionIssue(caption.value) ?? (isRejected && 'caption_rejected')

  const submit = () => {
    setSentCaption(caption.value)
    // isFromSuggestion survives editing, because edit() replaces only the value. A reworded
    // suggestion therefore still sends its id, while a caption begun without a suggestion sends
    // none, even if one arrives later.
    const suggestionId = caption.isFromSuggestion ? initialData?.suggestionId : undefined
    form.submit({ description: caption.value, shareToFeed, aiGenerated, suggestionId })
  }
  return (
    <InstagramFrame
      {...props}
      form={form}
      title={t('instagram.reel_title')}
      hasIssue={Boolean(issue)}
      onSubmit={submit}
    >
      <PublishFormField
        label={t('instagram.caption_label')}
        error={issue && t(`instagram.${issue}`, INSTAGRAM_CAPTION_LIMITS)}
      >
        <Textarea
          rows={4}
          value={caption.value}
          onValueChange={caption.edit}
          counterMax={CAPTION_MAX}
          placeholder={t(
            props.isSuggestionPending
              ? 'social_form_suggestion_pending_placeholder'
              : 'instagram.caption_placeholder',
          )}
        />
      </PublishFormField>
      <div className="grid gap-2 sm:grid-cols-2 sm:gap-4">
        <OptionCheckCard
          label={t('instagram.share_to_feed')}
          hint={t('instagram.share_to_feed_hint')}
          checked={shareToFeed}
          onChange={(shareToFeed) => choose({ shareToFeed })}
        />
        <OptionCheckCard
          label={t('instagram.ai_generated')}
          hint={t('instagram.ai_generated_hint')}
          checked={aiGenerated}
          onChange={(aiGenerated) => choose({ aiGenerated })}
        />
      </div>
    </InstagramFrame>
  )
}

/**
 * Once a story has been refused, the submit button stays disabled and the notice gives way to an
 * alert whose button calls onPublishAsReel. Without feedback the comparison with true yields a
 * plain false.
 */
export function InstagramStoryForm(props: InstagramFormProps & { onPublishAsReel: () => void }) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const form = usePublishForm('INSTAGRAM_STORY', props)
  const isRefused = props.feedback?.isStoryRefused === true
  return (
    <InstagramFrame
      {...props}
      form={form}
      title={t('instagram.story_title')}
      hasIssue={isRefused}
      onSubmit={() => form.submit({})}
    >
      {isRefused ? (
        <AlertBanner intent="danger">
          <p className="flex-1">{t('errors.instagram_story_not_allowed_description')}</p>
          <Button
            variant="tinted"
            intent="basic"
            size="sm"
            className="shrink-0"
            onClick={props.onPublishAsReel}
          >
            {t('errors.publish_as_reel')}
          </Button>
        </AlertBanner>
      ) : (
        <AlertBanner intent="info">{t('instagram.story_notice')}</AlertBanner>
      )}
    </InstagramFrame>
  )
}

type InstagramFrameProps = InstagramFormProps & {
  /**
   * Has to be the form that onSubmit submits, since the fields in the frame change its settings
   * and schedule.
   */
  form: PublishForm
  title: string
  /**
   * Disables the submit button in addition to form.isBlocked.
   */
  hasIssue: boolean
  onSubmit: () => void
  children: ReactNode
}

/**
 * The forms spread all their props into this frame, which picks out the few it needs. An empty
 * account name leaves the subtitle out, and the button's label follows the schedule checkbox.
 */
function InstagramFrame({
  form,
  title,
  account,
  hasIssue,
  onBack,
  onSubmit,
  children,
}: InstagramFrameProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form.instagram' })
  return (
    <PublishFormFrame
      title={title}
      account={account}
      subtitle={account.name && t('publishing_as', { username: account.name })}
      onBack={onBack}
      onSubmit={onSubmit}
      footer={
        <Button type="submit" disabled={hasIssue || form.isBlocked}>
          {t(form.schedule.isScheduling ? 'schedule_button' : 'publish_button')}
        </Button>
      }
    >
      {children}
      <RenderSettingsFields form={form} />
      <ScheduleFields form={form} />
    </PublishFormFrame>
  )
}
