/*
 * The TikTok form: description, interaction permissions, visibility, category, render settings,
 * brand disclosure and schedule. Typed text and choices are kept through the hooks in kept-fields,
 * while useTiktokAudience joins visibility and disclosure, since one restricts the other. On
 * submit these are gathered into one object, or null if something required is missing. The footer
 * takes its consent text and its reasons for a disabled button from the same audience.
 */
import { useTranslation } from 'react-i18next'

import {
  Button,
  Checkbox,
  Select,
  Textarea,
  Tooltip,
  TooltipContent,
  TooltipTrigger,
  TranslatedRichText,
} from '../../design-system/index.ts'
import { BrandDisclosureFields } from './brand-disclosure-fields.tsx'
import { RenderSettingsFields, ScheduleFields } from './delivery-fields.tsx'
import { useKeptChoices, useSuggestedText } from './kept-fields.ts'
import { suggestionDescription, truncateUnits } from './post-text.ts'
import { CategoryField, FieldPair, PublishFormField } from './publish-fields.tsx'
import { FooterNotice, PolicyLink, PublishFormFrame } from './publish-form-frame.tsx'
import type { TiktokCreatorInfo } from './tiktok-creator-info.ts'
import { type PublishFormProps, usePublishForm } from './use-publish-form.ts'
import { useTiktokAudience } from './use-tiktok-audience.ts'

/**
 * Used for the typed description and for the title taken from the suggestion, in UTF-16 units.
 */
const TEXT_MAX = 500
const MUSIC_USAGE_URL = 'https://www.tiktok.com/legal/page/global/music-usage-confirmation/en'
const BRANDED_POLICY_URL = 'https://www.tiktok.com/legal/page/global/bc-policy/en'

/**
 * Ties each kept choice to its translation name and to the flag of the account that bars it. The
 * permissions, their type and the checkboxes are all derived from this table, so a new interaction
 * starts here.
 */
const INTERACTIONS = [
  { field: 'allowComment', name: 'comment', barredBy: 'commentDisabled' },
  { field: 'allowDuet', name: 'duet', barredBy: 'duetDisabled' },
  { field: 'allowStitch', name: 'stitch', barredBy: 'stitchDisabled' },
] as const

type Permissions = Record<(typeof INTERACTIONS)[number]['field'], boolean>

export function TiktokPublishForm(props: PublishFormProps & { creatorInfo: TiktokCreatorInfo }) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const { initialData, creatorInfo } = props
  // The nickname comes first, and the username only fills in for an empty one.
  const name = creatorInfo.creatorNickname || creatorInfo.creatorUsername
  const form = usePublishForm('TIKTOK', props)
  const description = useSuggestedText(
    props,
    'description',
    suggestionDescription(initialData),
    (text) => truncateUnits(text, TEXT_MAX),
  )
  // choose and category are taken out; the rest still holds the kept interaction choices read
  // below.
  const { choose, category, ...chosen } = useKeptChoices(props)
  // An interaction is allowed only if it was ticked and the account does not bar it. Nothing
  // chosen yet gives false, so the boxes start empty, and a kept true for allowDuet turns false
  // when duetDisabled is set. The cast is needed because Object.fromEntries loses the field names.
  const permissions = Object.fromEntries(
    INTERACTIONS.map(({ field, barredBy }) => [
      field,
      chosen[field] === true && !creatorInfo[barredBy],
    ]),
  ) as Permissions
  const audience = useTiktokAudience(creatorInfo.privacyLevelOptions, props)
  const { privacyLevel, disclosure } = audience
  const isBlank = description.value.trim() === ''
  // false until the form has been submitted, so the empty fields of a fresh form show no errors.
  const requiredError = form.isSubmitted && t('validation_required')

  // null goes to form.submit when the description is blank or the visibility or category is
  // missing, so incomplete values are not passed on. The form has no title field: the title comes
  // from the suggestion, cut to the limit, and is empty without one. The suggestion's id goes
  // along even if the description was edited afterwards.
  const submit = () =>
    form.submit(
      isBlank || !privacyLevel || !category
        ? null
        : {
            title: truncateUnits(initialData?.title ?? '', TEXT_MAX),
            description: description.value,
            privacyLevel,
            category,
            ...permissions,
            ...disclosure,
            suggestionId: description.isFromSuggestion ? initialData?.suggestionId : undefined,
          },
    )

  return (
    <PublishFormFrame
      title={t('social_form_title_tiktok')}
      account={{ name, avatarUrl: creatorInfo.creatorAvatarUrl }}
      subtitle={t('tiktok.publishing_as', { nickname: name })}
      onBack={props.onBack}
      onSubmit={submit}
      footer={<TiktokFooter audience={audience} isBlocked={form.isBlocked} />}
    >
      <PublishFormField
        label={t('social_form_description_label')}
        isRequired
        error={isBlank && requiredError}
      >
        <Textarea
          rows={3}
          value={description.value}
          onValueChange={description.edit}
          counterMax={TEXT_MAX}
          placeholder={t(
            props.isSuggestionPending
              ? 'social_form_suggestion_pending_placeholder'
              : 'social_form_description_placeholder',
          )}
        />
      </PublishFormField>
      <PermissionFields creatorInfo={creatorInfo} value={permissions} onChange={choose} />
      <FieldPair>
        <PublishFormField
          label={t('social_form_visibility_label')}
          isRequired
          error={!privacyLevel && requiredError}
          hint={disclosure.discloseBrandedContent && t('tiktok.branded_restricted_tooltip')}
        >
          <Select
            items={audience.privacyLevels.map((value) => ({
              value,
              label: t(`tiktok.privacy_levels.${value}`),
            }))}
            value={privacyLevel ?? null}
            onChange={audience.choosePrivacy}
            placeholder={t('social_form_visibility_placeholder')}
          />
        </PublishFormField>
        <CategoryField
          label={t('social_form_type_label')}
          value={category}
          onChange={(category) => choose({ category })}
          isSubmitted={form.isSubmitted}
        />
      </FieldPair>
      <RenderSettingsFields form={form} />
      <BrandDisclosureFields
        value={disclosure}
        onChange={audience.disclose}
        isVisibilitySwitched={audience.isSwitched}
      />
      <ScheduleFields form={form} />
    </PublishFormFrame>
  )
}

/**
 * A barred interaction is shown disabled and unticked. A change hands over the whole set with one
 * entry replaced, not just that entry.
 */
function PermissionFields({
  creatorInfo,
  value,
  onChange,
}: {
  creatorInfo: TiktokCreatorInfo
  /**
   * Already masked by what the account bars, so a box is not ticked and barred at once.
   */
  value: Permissions
  onChange: (value: Permissions) => void
}) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form.tiktok' })
  return (
    <fieldset className="flex flex-wrap gap-x-6 gap-y-2 text-body-2">
      <legend className="mb-2 font-medium">{t('interaction_label')}</legend>
      {INTERACTIONS.map(({ field, name, barredBy }) => (
        <label key={field} className="flex cursor-pointer items-center gap-2">
          <Checkbox
            checked={value[field]}
            disabled={creatorInfo[barredBy]}
            onCheckedChange={(isChecked) => onChange({ ...value, [field]: isChecked })}
          />
          {t(`interaction_${name}`)}
        </label>
      ))}
    </fieldset>
  )
}

type TiktokFooterProps = {
  /**
   * Taken from the hook's return type, so the footer follows any change made there.
   */
  audience: ReturnType<typeof useTiktokAudience>
  isBlocked: boolean
}

function TiktokFooter({ audience, isBlocked }: TiktokFooterProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const { disclosureEnabled, discloseBrand, discloseBrandedContent } = audience.disclosure
  // Disclosure is switched on, but neither kind has been chosen.
  const isUndecided = disclosureEnabled && !discloseBrand && !discloseBrandedContent
  // The first reason that applies wins, with the visibility conflict before the undecided
  // disclosure. The same value disables the button and names the tooltip's text. isBlocked
  // disables the button too, but adds no tooltip here. The span around the button acts as the
  // tooltip's trigger, because a disabled button does not reliably react to the pointer.
  const missing =
    (!audience.isPrivacyAllowed && 'branded_restricted_tooltip') ||
    (isUndecided && 'brand_content_tooltip')
  return (
    <>
      <FooterNotice>
        <TranslatedRichText
          textKey={`editor:export_form.tiktok.consent_${discloseBrandedContent ? 'branded' : 'music_only'}`}
          elements={{
            MusicLink: <PolicyLink href={MUSIC_USAGE_URL} />,
            BrandedLink: <PolicyLink href={BRANDED_POLICY_URL} />,
          }}
        />
      </FooterNotice>
      <Tooltip>
        <TooltipTrigger asChild>
          <span>
            <Button type="submit" disabled={Boolean(missing) || isBlocked}>
              {t('social_form_done')}
            </Button>
          </span>
        </TooltipTrigger>
        {missing && <TooltipContent>{t(`tiktok.${missing}`)}</TooltipContent>}
      </Tooltip>
    </>
  )
}
