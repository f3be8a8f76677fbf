import { useState } from 'react'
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
import {
  type Category,
  TIKTOK_PRIVACY_LEVELS,
  type TiktokPrivacyLevel,
} from '../publications/index.ts'
import {
  BrandDisclosureFields,
  type Disclosure,
  NO_DISCLOSURE,
} from './brand-disclosure-fields.tsx'
import { RenderSettingsFields, ScheduleFields } from './delivery-fields.tsx'
import { truncateUnits, useSuggestedText } from './post-text.ts'
import { CategoryField, FieldPair, PublishFormField } from './publish-fields.tsx'
import {
  FooterNotice,
  PolicyLink,
  PublishFormFrame,
  type PublishingAccount,
} from './publish-form-frame.tsx'
import { type PublishFormProps, usePublishForm } from './use-publish-form.ts'

const DESCRIPTION_MAX = 500
const BRANDED_PRIVACY_LEVELS = TIKTOK_PRIVACY_LEVELS.slice(0, 2)
const MUSIC_USAGE_URL = 'https://www.tiktok.com/legal/page/global/music-usage-confirmation/en'
const BRANDED_POLICY_URL = 'https://www.tiktok.com/legal/page/global/bc-policy/en'

const INTERACTIONS = [
  ['allowComment', 'comment'],
  ['allowDuet', 'duet'],
  ['allowStitch', 'stitch'],
] as const

type Permissions = Record<(typeof INTERACTIONS)[number][0], boolean>

export function TiktokPublishForm(props: PublishFormProps & { account: PublishingAccount }) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const { initialData, account } = props
  const form = usePublishForm('TIKTOK', props)
  const description = useSuggestedText(initialData?.description, (text) =>
    truncateUnits(text, DESCRIPTION_MAX),
  )
  const [permissions, setPermissions] = useState({
    allowComment: false,
    allowDuet: false,
    allowStitch: false,
  })
  const [category, setCategory] = useState<Category>()
  const audience = useAudience()
  const { privacyLevel, disclosure } = audience
  const isBranded = disclosure.discloseBrandedContent
  const isBlank = description.value.trim() === ''
  const requiredError = form.isSubmitted && t('validation_required')

  const submit = () =>
    form.submit(
      isBlank || !privacyLevel || !category
        ? null
        : {
            description: description.value,
            privacyLevel,
            ...permissions,
            ...disclosure,
            suggestionId: description.isFromSuggestion ? initialData?.suggestionId : undefined,
          },
    )

  return (
    <PublishFormFrame
      title={t('social_form_title_tiktok')}
      account={account}
      subtitle={t('tiktok.publishing_as', { nickname: account.name })}
      onBack={props.onBack}
      onSubmit={submit}
      footer={<TiktokFooter disclosure={disclosure} isBlocked={form.isBlocked} />}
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
          counterMax={DESCRIPTION_MAX}
          placeholder={t(
            props.isSuggestionPending
              ? 'social_form_suggestion_pending_placeholder'
              : 'social_form_description_placeholder',
          )}
        />
      </PublishFormField>
      <PermissionFields value={permissions} onChange={setPermissions} />
      <FieldPair>
        <PublishFormField
          label={t('social_form_visibility_label')}
          isRequired
          error={!privacyLevel && requiredError}
          hint={isBranded && t('tiktok.branded_restricted_tooltip')}
        >
          <Select
            items={(isBranded ? BRANDED_PRIVACY_LEVELS : TIKTOK_PRIVACY_LEVELS).map((value) => ({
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
          onChange={setCategory}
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

/** Who sees the post and what it discloses: branded content cannot be private. */
function useAudience() {
  const [audience, setAudience] = useState<{
    privacyLevel?: TiktokPrivacyLevel
    disclosure: Disclosure
    isSwitched: boolean
  }>({
    disclosure: NO_DISCLOSURE,
    isSwitched: false,
  })
  const disclose = (disclosure: Disclosure) => {
    const { privacyLevel, isSwitched } = audience
    const isBranded = disclosure.discloseBrandedContent
    const mustSwitch =
      isBranded && privacyLevel !== undefined && !BRANDED_PRIVACY_LEVELS.includes(privacyLevel)
    setAudience({
      disclosure,
      privacyLevel: mustSwitch ? 'PUBLIC_TO_EVERYONE' : privacyLevel,
      isSwitched: mustSwitch || (isBranded && isSwitched),
    })
  }
  const choosePrivacy = (privacyLevel: TiktokPrivacyLevel) =>
    setAudience({ ...audience, privacyLevel, isSwitched: false })
  return { ...audience, disclose, choosePrivacy }
}

function PermissionFields({
  value,
  onChange,
}: {
  value: Permissions
  onChange: (value: Permissions) => void
}) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form.tiktok' })
  return (
    <fieldset className="flex flex-wrap gap-x-6 gap-y-2 text-body-2">
      <legend className="mb-2 font-medium">{t('interaction_label')}</legend>
      {INTERACTIONS.map(([field, name]) => (
        <label key={field} className="flex cursor-pointer items-center gap-2">
          <Checkbox
            checked={value[field]}
            onCheckedChange={(isChecked) => onChange({ ...value, [field]: isChecked })}
          />
          {t(`interaction_${name}`)}
        </label>
      ))}
    </fieldset>
  )
}

function TiktokFooter({ disclosure, isBlocked }: { disclosure: Disclosure; isBlocked: boolean }) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const { disclosureEnabled, discloseBrand, discloseBrandedContent } = disclosure
  const isUndecided = disclosureEnabled && !discloseBrand && !discloseBrandedContent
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
            <Button type="submit" disabled={isUndecided || isBlocked}>
              {t('social_form_done')}
            </Button>
          </span>
        </TooltipTrigger>
        {isUndecided && <TooltipContent>{t('tiktok.brand_content_tooltip')}</TooltipContent>}
      </Tooltip>
    </>
  )
}
